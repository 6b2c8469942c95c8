/*
 * Collects actions under a lock and runs them in the order they were posted.
 */
#include "engine/base/MainThread.h"

#include <mutex>
#include <vector>

#include "engine/base/Log.h"

namespace engine::MainThread {
namespace {

struct Queue {
    std::mutex mutex;
    std::vector<std::function<void()>> actions;
};
Queue& TheQueue() {
    static Queue* queue = new Queue;
    return *queue;
}

}  // namespace

void Post(std::function<void()> action) {
    std::lock_guard lock(TheQueue().mutex);
    TheQueue().actions.push_back(std::move(action));
}

void Drain() {
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(TheQueue().mutex);
        // The swap empties the queue and the lock ends before any action runs, so an action may
        // call `Post`. What it posts waits for the next `Drain`.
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

}  // namespace engine::MainThread
