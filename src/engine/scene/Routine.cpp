/*
 * Keeps running routines and delayed calls in one Scheduler and continues them when the frame asks
 * for it. A wait files the number of its routine in a queue through Suspend; later the queue's
 * turn comes, and Step looks the number up and resumes the innermost coroutine. The queues hold
 * numbers instead of pointers, so a stopped routine or cancelled call can leave its entry behind:
 * a number that is no longer known is skipped.
 */
#include "engine/scene/Routine.h"

#include <algorithm>
#include <memory>
#include <queue>
#include <string>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/Time.h"
#include "engine/scene/World.h"

namespace engine {

// A started routine together with those it waits for. `root` owns the outermost coroutine; the
// inner ones belong to Routine objects inside the coroutines that await them, so destroying `root`
// frees the whole chain. `innermost` is the one to resume.
struct RoutineTask {
    std::uint64_t id;
    Component* owner;
    std::string name;
    Routine root;
    Routine::Handle innermost;
    bool stopped = false, stepping = false;

    RoutineTask(std::uint64_t i, Component* o, std::string n, Routine r)
        : id(i), owner(o), name(std::move(n)), root(std::move(r)), innermost(root.handle_) {
        innermost.promise().task = this;
    }
    bool IsDone() const { return root.handle_.done(); }
    std::exception_ptr Error() const { return root.handle_.promise().error; }
};

namespace {

struct Due {
    double at;
    std::uint64_t order, id;
    // Reversed, because priority_queue puts the largest on top: the earliest time comes out first,
    // and among equal times the lowest order. With orders 5 and 7 both due at 2.0, 5 is first.
    bool operator<(const Due& other) const { return at != other.at ? at > other.at : order > other.order; }
};
using DueQueue = std::priority_queue<Due>;

struct DelayedCall {
    const Component* owner;
    std::string name;
    std::function<void()> call;
};

struct Scheduler {
    std::uint64_t next = 1;
    std::unordered_map<std::uint64_t, std::unique_ptr<RoutineTask>> tasks;
    std::unordered_map<const Component*, std::vector<std::uint64_t>> byOwner;
    std::vector<std::uint64_t> frame, frameEnd, fixed;
    std::vector<std::pair<std::uint64_t, std::function<bool()>>> conditions;
    DueQueue scaled, real, callsDue;
    std::unordered_map<std::uint64_t, DelayedCall> calls;
    std::unordered_map<const Component*, std::vector<std::uint64_t>> callsByOwner;
};
Scheduler& The() {
    static Scheduler* scheduler = new Scheduler;
    return *scheduler;
}

void Forget(std::unordered_map<const Component*, std::vector<std::uint64_t>>& byOwner, const Component* owner,
            std::uint64_t id) {
    auto at = byOwner.find(owner);
    if (at == byOwner.end()) return;
    std::erase(at->second, id);
    if (at->second.empty()) byOwner.erase(at);
}

// Frees a routine's memory. Never called while the routine itself is running.
void Remove(std::uint64_t id) {
    Scheduler& s = The();
    auto at = s.tasks.find(id);
    if (at == s.tasks.end()) return;
    // Lives until the end of this function. Destructors in the coroutine may use the scheduler,
    // which has already forgotten the task by then.
    auto task = std::move(at->second);
    s.tasks.erase(at);
    Forget(s.byOwner, task->owner, id);
}

void Step(std::uint64_t id) {
    auto at = The().tasks.find(id);
    if (at == The().tasks.end()) return;
    RoutineTask& task = *at->second;
    if (task.stepping) return;
    task.stepping = true;
    // Runs up to the next wait, possibly through several nested coroutines. Meanwhile Stop only
    // marks the task, so `task` stays valid.
    task.innermost.resume();
    task.stepping = false;
    if (task.IsDone() && task.Error()) {
        try {
            std::rethrow_exception(task.Error());
        } catch (...) {
            Log::Exception(task.stopped ? "Routine" : task.owner->Object().Path(),
                           "routine \"" + task.name + "\" failed");
        }
    }
    if (task.IsDone() || task.stopped) Remove(id);
}

void Stop(std::uint64_t id) {
    auto at = The().tasks.find(id);
    if (at == The().tasks.end()) return;
    // A coroutine must not be destroyed while it runs. It goes on until its next wait, then Step
    // removes it.
    if (at->second->stepping) at->second->stopped = true;
    else Remove(id);
}

void StepAll(std::vector<std::uint64_t>& waiting) {
    std::vector<std::uint64_t> now;
    // A routine that waits again adds itself to `waiting`, which would change the list under the
    // loop. It gets its next turn in the next pass.
    now.swap(waiting);
    for (std::uint64_t id : now) Step(id);
}

// Seconds. Sums of frame times aren't exact, so waits may end this much too early.
constexpr double early = 1e-5;

void StepDue(DueQueue& queue, double now) {
    // All due ids are taken before the first one runs, so a routine that waits for 0 seconds again
    // and again gets one turn per frame.
    std::vector<std::uint64_t> due;
    while (!queue.empty() && queue.top().at <= now + early) due.push_back(queue.top().id), queue.pop();
    for (std::uint64_t id : due) Step(id);
}

void RunCalls() {
    Scheduler& s = The();
    std::vector<std::uint64_t> due;
    while (!s.callsDue.empty() && s.callsDue.top().at <= Time::Now() + early)
        due.push_back(s.callsDue.top().id), s.callsDue.pop();
    for (std::uint64_t id : due) {
        auto at = s.calls.find(id);
        if (at == s.calls.end()) continue;
        DelayedCall call = std::move(at->second);
        // Removed before it is called, so the call can add another one with the same name or
        // cancel the others without touching the function that runs.
        s.calls.erase(at);
        Forget(s.callsByOwner, call.owner, id);
        try {
            call.call();
        } catch (...) {
            Log::Exception("Component", "delayed call \"" + call.name + "\" failed");
        }
    }
}

void StepConditions() {
    // Moved out, because a resumed routine can add conditions. Those wait for the next frame, and
    // tests that still fail are put back.
    auto now = std::move(The().conditions);
    The().conditions.clear();
    for (auto& [id, test] : now) {
        auto at = The().tasks.find(id);
        if (at == The().tasks.end()) continue;
        bool met = false;
        try {
            met = test();
        } catch (...) {
            Log::Exception("Routine", "the condition of routine \"" + at->second->name + "\" failed; it ends");
            // The exception isn't passed into the routine, so the routine can't catch it.
            Stop(id);
            continue;
        }
        if (met) Step(id);
        else The().conditions.emplace_back(id, std::move(test));
    }
}

}  // namespace

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle self) noexcept {
    promise_type& promise = self.promise();
    // Without a parent, control returns to Step. The same happens if the routine was stopped, so
    // that its outer coroutines don't go on after the inner one has ended.
    if (!promise.parent || promise.task->stopped) return std::noop_coroutine();
    promise.task->innermost = promise.parent;
    return promise.parent;
}

// If Intro awaits Fade, `innermost` moves from Intro to Fade, and Fade starts at once. A wait in
// Fade is filed under the id of the shared task, so Step later resumes Fade directly. When Fade
// ends, Final puts Intro back.
std::coroutine_handle<> Routine::await_suspend(Handle parent) noexcept {
    promise_type& promise = handle_.promise();
    promise.parent = parent;
    promise.task = parent.promise().task;
    promise.task->innermost = handle_;
    return handle_;
}

void detail::Suspend(Routine::Handle handle, WaitKind kind, double seconds, std::function<bool()> test) {
    Scheduler& s = The();
    std::uint64_t id = handle.promise().task->id;
    switch (kind) {
        case WaitKind::Frame:
            s.frame.push_back(id);
            break;
        case WaitKind::FrameEnd:
            s.frameEnd.push_back(id);
            break;
        case WaitKind::Fixed:
            s.fixed.push_back(id);
            break;
        case WaitKind::Scaled:
            // Negative times count as 0. The rising number keeps routines with equal times in the
            // order in which they began to wait.
            s.scaled.push({Time::Now() + std::max(0.0, seconds), s.next++, id});
            break;
        case WaitKind::Real:
            s.real.push({Time::Unscaled() + seconds, s.next++, id});
            break;
        case WaitKind::Condition:
            s.conditions.emplace_back(id, std::move(test));
            break;
    }
}

bool RoutineId::IsRunning() const {
    auto at = The().tasks.find(number);
    // A routine that was stopped during its own step still has a task, but no longer counts as
    // running.
    return at != The().tasks.end() && !at->second->stopped;
}

RoutineId Component::StartRoutine(std::string_view name, Routine routine) {
    // The routine is then destroyed without having run a line, because it is created suspended.
    if (!object_->IsActiveInScene() || ending_) return {};
    Scheduler& s = The();
    std::uint64_t id = s.next++;
    s.tasks.emplace(id, std::make_unique<RoutineTask>(id, this, std::string(name), std::move(routine)));
    s.byOwner[this].push_back(id);
    // Both maps know the routine by now, so it can stop itself by name in its first step. It may
    // already have ended when the id is returned.
    Step(id);
    return {id};
}

RoutineId Component::RestartRoutine(std::string_view name, Routine routine) {
    StopRoutine(name);
    return StartRoutine(name, std::move(routine));
}

void Component::StopRoutine(std::string_view name) {
    auto at = The().byOwner.find(this);
    if (at == The().byOwner.end()) return;
    // A copy, because Stop removes ids from the original and may erase the whole entry.
    for (std::uint64_t id : std::vector(at->second))
        if (auto task = The().tasks.find(id); task != The().tasks.end() && task->second->name == name) Stop(id);
}

void Component::StopAllRoutines() { scheduler::StopAll(this); }

bool Component::IsRoutineRunning(std::string_view name) const {
    auto at = The().byOwner.find(this);
    if (at == The().byOwner.end()) return false;
    return std::any_of(at->second.begin(), at->second.end(), [&](std::uint64_t id) {
        auto task = The().tasks.find(id);
        return task != The().tasks.end() && task->second->name == name && !task->second->stopped;
    });
}

void Component::CallLater(std::string_view name, float scaledSeconds, std::function<void()> call) {
    if (ending_) return;
    Scheduler& s = The();
    std::uint64_t id = s.next++;
    s.calls.emplace(id, DelayedCall{this, std::string(name), std::move(call)});
    s.callsByOwner[this].push_back(id);
    // With 0 seconds, a call added in Update still comes in the same frame, but one added by a
    // delayed call comes in the next.
    s.callsDue.push({Time::Now() + std::max(0.0f, scaledSeconds), id, id});
}

void Component::CancelCall(std::string_view name) {
    auto at = The().callsByOwner.find(this);
    if (at == The().callsByOwner.end()) return;
    for (std::uint64_t id : std::vector(at->second))
        if (auto call = The().calls.find(id); call != The().calls.end() && call->second.name == name) {
            // Its time stays in `callsDue`, where RunCalls later finds the id unknown and skips
            // it.
            The().calls.erase(call);
            Forget(The().callsByOwner, this, id);
        }
}

bool Component::IsCallPending(std::string_view name) const {
    auto at = The().callsByOwner.find(this);
    if (at == The().callsByOwner.end()) return false;
    return std::any_of(at->second.begin(), at->second.end(),
                       [&](std::uint64_t id) { return The().calls.at(id).name == name; });
}

void scheduler::StopAll(const Component* owner) {
    auto at = The().byOwner.find(owner);
    if (at == The().byOwner.end()) return;
    for (std::uint64_t id : std::vector(at->second)) Stop(id);
}

void scheduler::CancelAll(const Component* owner) {
    auto at = The().callsByOwner.find(owner);
    if (at == The().callsByOwner.end()) return;
    for (std::uint64_t id : at->second) The().calls.erase(id);
    The().callsByOwner.erase(at);
}

void scheduler::RunFixedStep() { StepAll(The().fixed); }

void scheduler::RunFrame() {
    RunCalls();
    StepDue(The().scaled, Time::Now());
    StepDue(The().real, Time::Unscaled());
    StepAll(The().frame);
    // Last, so the tests see what the calls and routines before them have done in this frame.
    StepConditions();
}

void scheduler::RunEndOfFrame() { StepAll(The().frameEnd); }

void scheduler::Reset() {
    std::uint64_t next = The().next;  // keeps counting, so that an old id never means a new routine
    The() = Scheduler();
    The().next = next;
}

}  // namespace engine
