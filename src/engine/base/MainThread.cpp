#include "engine/base/MainThread.h"

#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/Log.h"

namespace engine::MainThread {
namespace {

struct Queue {
    std::mutex mutex;
    std::vector<std::function<void()>> actions;
    std::thread::id main = std::this_thread::get_id();
};
Queue& TheQueue() {
    static Queue* queue = new Queue;
    return *queue;
}
// Makes the queue at the program's start, which always happens on the main thread.
[[maybe_unused]] const bool madeAtStart = (TheQueue(), true);

}  // namespace

void Post(std::function<void()> action) {
    std::lock_guard lock(TheQueue().mutex);
    TheQueue().actions.push_back(std::move(action));
}

void Drain() {
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(TheQueue().mutex);
        actions.swap(TheQueue().actions);
    }
    for (auto& action : actions) {
        try {
            action();
        } catch (...) {
            Log::Exception("MainThread", "a posted action failed");
        }
    }
}

bool IsCurrent() { return std::this_thread::get_id() == TheQueue().main; }

}  // namespace engine::MainThread
