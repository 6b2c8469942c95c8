#pragma once
#include <functional>
#include <string>

#include "engine/base/Result.h"

// A save on this machine: an encrypted file, and the previous version of it. A crash at any moment leaves the last
// complete save.
class SaveFile {
public:
    explicit SaveFile(std::string path);

    // `Read` returns an empty text if there is no save. A text that `check` refuses counts as damaged.
    using Check = std::function<Result<void>(const std::string&)>;
    Result<std::string> Read(const Check& check = {}) const;
    // `content` is called on the thread that writes files. If several saves wait there, only the newest is written.
    void Write(std::function<std::string()> content);
    void Remove();
    const std::string& Path() const { return path_; }
    std::string PreviousPath() const { return path_ + ".previous"; }

    static std::string Seal(const std::string& plain);  // the same text always gives the same bytes
    static Result<std::string> Open(const std::string& sealed);

private:
    static Result<std::string> ReadOne(const std::string& path, const Check& check);
    void SetAside(const std::string& path, const std::string& reason) const;
    std::string path_;
};
