#include "engine/base/FileWriter.h"

#include <condition_variable>
#include <mutex>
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
    std::string Trouble(const std::string& path) {
        std::lock_guard lock(mutex_);
        const std::string* reason = failed_.Find(path);
        return reason ? *reason : "";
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
            std::string trouble = WriteOne(path, pack);
            lock.lock();
            busy_ = false;
            if (trouble.empty()) failed_.erase(path);
            else failed_[path] = trouble;
            changed_.notify_all();
        }
    }
    static std::string WriteOne(const std::string& path, const std::function<std::string()>& pack) {
        try {
            Result<void> result = Files::WriteWhole(path, pack());
            if (!result) Log::Error("FileWriter", "{}", result.Error());
            return result ? "" : result.Error();
        } catch (...) {
            Log::Exception("FileWriter", "packing " + path);
            return "can't pack " + path;
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    OrderedMap<std::string, std::function<std::string()>> waiting_;
    OrderedMap<std::string, std::string> failed_;  // reasons by path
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
std::string Trouble(const std::string& path) { return TheWriter().Trouble(path); }

}  // namespace engine::FileWriter
