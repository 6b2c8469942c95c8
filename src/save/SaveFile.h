#pragma once
#include <functional>
#include <string>

#include "engine/base/Result.h"

// The player's save on this machine: one encrypted file, and the one before it. It is written whole by the writer's
// thread, so that after a crash at any moment the last finished save is there. A file that is damaged, or that can't be
// opened, is set aside, never overwritten, and the one before it is read. As long as it can't even be set aside,
// nothing is written.
class SaveFile {
public:
    explicit SaveFile(std::string path);

    // Empty when there never was a save. A text that `check` refuses counts as damaged. Once none can be read, the
    // error names the newest of them and what is wrong with it, until a new save is written.
    using Check = std::function<Result<void>(const std::string&)>;
    Result<std::string> Read(const Check& check = {}) const;
    void Write(std::function<std::string()> content);  // called on the writer's thread; the newest one counts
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
