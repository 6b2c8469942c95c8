#include "engine/base/Worker.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/base/Log.h"

namespace engine::Worker {
namespace {

struct Crew {
    std::mutex mutex;
    std::condition_variable done;
    int running = 0;
    ~Crew() { Wait(); }
};
Crew& TheCrew() {
    static Crew crew;
    return crew;
}

}  // namespace

void Run(std::function<void()> work) {
    Crew& crew = TheCrew();
    {
        std::lock_guard lock(crew.mutex);
        ++crew.running;
    }
    auto job = [&crew, work = std::move(work)]() mutable {
        try {
            work();
        } catch (...) {
            Log::Exception("Worker", "work beside the game");
        }
        work = nullptr;  // frees its data before the work counts as done
        std::lock_guard lock(crew.mutex);
        --crew.running;
        crew.done.notify_all();
    };
    try {
        std::thread(job).detach();
    } catch (const std::system_error&) {
        job();  // does the work here, because the machine can't start another thread
    }
}

void Wait() {
    std::unique_lock lock(TheCrew().mutex);
    TheCrew().done.wait(lock, [] { return TheCrew().running == 0; });
}
void Wait(double mostSeconds) {
    std::unique_lock lock(TheCrew().mutex);
    TheCrew().done.wait_for(lock, std::chrono::duration<double>(mostSeconds), [] { return TheCrew().running == 0; });
}

}  // namespace engine::Worker
