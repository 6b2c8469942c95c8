#include "engine/base/FileWriter.h"

#include <condition_variable>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"

namespace engine::FileWriter {
namespace {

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
    bool HasFailed(const std::string& path) {
        std::lock_guard lock(mutex_);
        return failed_.contains(path);
    }

private:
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
            bool good = WriteOne(path, pack);
            lock.lock();
            busy_ = false;
            if (good) failed_.erase(path);
            else failed_.insert(path);
            changed_.notify_all();
        }
    }
    static bool WriteOne(const std::string& path, const std::function<std::string()>& pack) {
        try {
            Result<void> result = Files::WriteWhole(path, pack());
            if (!result) Log::Error("FileWriter", "{}", result.Error());
            return bool(result);
        } catch (...) {
            Log::Exception("FileWriter", "packing " + path);
            return false;
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    OrderedMap<std::string, std::function<std::string()>> waiting_;
    std::set<std::string> failed_;
    bool busy_ = false, ending_ = false;
    std::thread thread_;
};

Writer& TheWriter() {
    static Writer writer;  // what still waits at the program's end is written then
    return writer;
}

}  // namespace

void Write(const std::string& path, std::string content) {
    TheWriter().Add(path, [content = std::move(content)] { return content; });
}
void Write(const std::string& path, std::function<std::string()> pack) { TheWriter().Add(path, std::move(pack)); }
void Flush() { TheWriter().Flush(); }
bool HasFailed(const std::string& path) { return TheWriter().HasFailed(path); }

}  // namespace engine::FileWriter
