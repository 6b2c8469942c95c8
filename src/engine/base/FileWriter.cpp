#include "engine/base/FileWriter.h"

#include <sys/stat.h>

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <map>
#include <mutex>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"

namespace fs = std::filesystem;

namespace engine::FileWriter {
namespace {

// The state of a file on the disk. If it is another one than expected, another program has changed the file.
struct Standing {
    dev_t disk = 0;
    ino_t file = 0;
    off_t size = 0;
    std::int64_t changed = 0;  // time of the last change, in nanoseconds
    bool operator==(const Standing&) const = default;
    static Standing Unread() { return {.size = -1}; }

    static Standing At(const std::string& path) {
        struct stat info {};
        if (stat(path.c_str(), &info) != 0) return {};
        return {info.st_dev, info.st_ino, info.st_size,
                std::int64_t(info.st_mtim.tv_sec) * 1'000'000'000 + info.st_mtim.tv_nsec};
    }
};

struct Stopwatch {
    const char* what;
    const std::string& path;
    std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();
    ~Stopwatch() {
        std::chrono::duration<double> passed = std::chrono::steady_clock::now() - since;
        Log::Debug("FileWriter", "{} {} in {:.3f} s", path, what, passed.count());
    }
};

class Writer {
public:
    Writer() : thread_([this] { Run(); }) {}
    ~Writer() {
        {
            std::lock_guard lock(mutex_);
            ending_ = true;
        }
        changed_.notify_all();
        thread_.join();
    }
    void Add(const std::string& path, std::function<std::string()> pack) {
        {
            std::lock_guard lock(mutex_);
            waiting_[path] = std::move(pack);
        }
        changed_.notify_all();
    }
    void Flush() {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [this] { return waiting_.empty() && !busy_; });
    }
    std::string Trouble(const std::string& path) {
        std::lock_guard lock(mutex_);
        const std::string* reason = failed_.Find(path);
        return reason ? *reason : "";
    }
    void Know(const std::string& path, const Standing& standing) {
        std::lock_guard lock(mutex_);
        known_[path] = standing;
    }
    Result<void> KeepAs(const std::string& path, const std::string& second) {
        if (IsUnread(second)) TRY(MakeRoom(second));
        const std::string fresh = second + ".new";  // the older second file stays until this one is complete
        std::error_code error, none;
        fs::remove(fresh, none);
        fs::create_hard_link(path, fresh, error);
        if (error) fs::copy_file(path, fresh, error);
        if (!error) fs::rename(fresh, second, error);
        fs::remove(fresh, none);  // still there after a failure, or if both names already meant the same file
        if (error) return Fail("can't write {}: {}", second, error.message());
        std::lock_guard lock(mutex_);
        known_.erase(second);
        return {};
    }

private:
    bool IsUnread(const std::string& path) {
        std::lock_guard lock(mutex_);
        auto known = known_.find(path);
        return known != known_.end() && known->second == Standing::Unread();
    }
    Result<void> MakeRoom(const std::string& path) {
        std::unique_lock lock(mutex_);
        auto known = known_.find(path);
        bool gives = known == known_.end() || known->second == Standing::At(path);
        lock.unlock();
        if (gives || !Files::Exists(path) || Files::IsFolder(path)) return {};
        std::string place = TRY(Files::SetAside(path));
        Log::Warn("FileWriter", "{} isn't what this program has read or written there; kept as {}", path, place);
        return {};
    }
    void Run() {
        std::unique_lock lock(mutex_);
        for (;;) {
            changed_.wait(lock, [this] { return ending_ || !waiting_.empty(); });
            if (waiting_.empty()) return;
            std::string path = waiting_.begin()->first;
            auto pack = std::move(waiting_.begin()->second);
            waiting_.erase(waiting_.begin());
            busy_ = true;
            lock.unlock();
            std::string trouble = WriteOne(path, pack);
            lock.lock();
            busy_ = false;
            if (trouble.empty()) failed_.erase(path);
            else failed_[path] = trouble;
            changed_.notify_all();
        }
    }
    Result<void> Replace(const std::string& path, const std::function<std::string()>& pack) {
        const Stopwatch watch{"written", path};
        TRY(MakeRoom(path));
        TRY(Files::WriteWhole(path, pack()));
        std::lock_guard lock(mutex_);
        if (auto known = known_.find(path); known != known_.end()) known->second = Standing::At(path);
        return {};
    }
    std::string WriteOne(const std::string& path, const std::function<std::string()>& pack) {
        try {
            Result<void> result = Replace(path, pack);
            if (!result) Log::Error("FileWriter", "{}", result.Error());
            return result ? "" : result.Error();
        } catch (const std::exception& trouble) {
            Log::Exception("FileWriter", "packing " + path);
            return trouble.what();
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    OrderedMap<std::string, std::function<std::string()>> waiting_;
    OrderedMap<std::string, std::string> failed_;
    std::map<std::string, Standing> known_;
    bool busy_ = false, ending_ = false;
    std::thread thread_;
};

Writer& TheWriter() {
    static Writer writer;  // its destructor writes the files that are still waiting
    return writer;
}

}  // namespace

void Write(const std::string& path, std::string content) {
    TheWriter().Add(path, [content = std::move(content)] { return content; });
}
void Write(const std::string& path, std::function<std::string()> pack) { TheWriter().Add(path, std::move(pack)); }
void Flush() { TheWriter().Flush(); }
std::string Trouble(const std::string& path) { return TheWriter().Trouble(path); }

Result<std::string> Read(const std::string& path) {
    Flush();
    const Stopwatch watch{"read", path};
    Result<std::string> text = Files::Read(path);
    TheWriter().Know(path, text || !Files::Exists(path) ? Standing::At(path) : Standing::Unread());
    return text;
}
Result<std::string> SetAside(const std::string& path, const std::string& beside) {
    TheWriter().Know(path, Standing::Unread());
    return Files::SetAside(path, beside);
}
Result<void> KeepAs(const std::string& path, const std::string& second) { return TheWriter().KeepAs(path, second); }

}  // namespace engine::FileWriter
