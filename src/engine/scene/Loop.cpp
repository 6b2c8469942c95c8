/*
 * Runs the game frame by frame and clears everything for a restart. Frame walks the component
 * lists of the World and lets the scheduler resume routines at set points in between. Objects
 * destroyed during a frame stay in memory until Sweep at its end, so raw pointers in those lists
 * and in running loops remain valid until then. An exception in a step or callback is logged and
 * doesn't end the frame.
 */
#include "engine/scene/Loop.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "engine/scene/World.h"

namespace engine {
namespace {

struct LoopState {
    std::vector<std::function<void()>> input, last, resets, between;
    bool quitting = false;
};
LoopState& TheLoop() {
    static LoopState* state = new LoopState;
    return *state;
}

void RunAll(const std::vector<std::function<void()>>& steps) {
    for (std::size_t i = 0; i < steps.size(); ++i) {
        try {
            // A copy, because the step may add to this list, and a growing vector would move the
            // function while it runs. The added step still runs in this pass.
            auto step = steps[i];
            step();
        } catch (...) {
            Log::Exception("Loop", "a step of the frame failed");
        }
    }
}

}  // namespace

World& TheWorld() {
    static World* world = new World;
    return *world;
}

LoadedScene& World::Target() {
    if (target) return *target;
    if (scenes.empty()) scenes.push_back(std::make_unique<LoadedScene>());
    return *scenes.front();
}

void World::Sweep() {
    while (!deadObjects.empty() || !deadComponents.empty()) {  // a destructor may destroy more objects
        // Must happen before the memory is freed, because these lists hold raw pointers and
        // IsAlive reads the component.
        for (auto* list : {&starting, &fixed, &updating, &late})
            std::erase_if(*list, [](Component* component) { return !component->IsAlive(); });
        // The locals free the memory at the end of this pass. Whatever a destructor adds to the
        // World's lists is left for the next pass.
        auto objects = std::move(deadObjects);
        auto components = std::move(deadComponents);
        deadObjects.clear(), deadComponents.clear();
    }
}

// Runs the callbacks of all components. If one throws an exception, the next component still gets its turn.
struct Steps {
    template <class Call>
    static void Run(std::vector<Component*>& list, const char* during, Call call) {
        // Fixed at the start, so entries appended by a callback wait for the next pass. `i` lives
        // outside the try block: if entry 2 of 5 throws, it is logged and the loop goes on with
        // entry 3. The list must not shrink meanwhile.
        std::size_t count = list.size(), i = 0;
        while (i < count) {
            try {
                for (; i < count; ++i)
                    if (Component* component = list[i]; component->running_ && component->started_) call(*component);
            } catch (...) {
                Component* failed = list[i++];
                Log::Exception(failed->Object().Path() + " " + typeid(*failed).name(), during);
            }
        }
    }
    static void Start() {
        auto& waiting = TheWorld().starting;
        if (waiting.empty()) return;
        std::vector<Component*> now;
        now.swap(waiting);
        for (Component* component : now) {
            if (!component->IsAlive() || !component->running_ || component->started_) continue;
            // Set before the call, so that a Start that throws isn't repeated. Classes without
            // their own Start are marked too, because Run skips whatever hasn't started.
            component->started_ = true;
            if (component->steps_ & detail::StepStart) component->Call("its first step failed", &Component::Start);
        }
    }
    template <class Call>
    static void Tell(const char* during, Call call) {
        for (SceneObject* root : SceneRoots())
            for (Component* component : root->GetAllInChildren<Component>()) try {
                    if (component->IsAlive()) call(*component);
                } catch (...) {
                    Log::Exception(component->Object().Path() + " " + typeid(*component).name(), during);
                }
    }
};

void Frame() {
    World& world = TheWorld();
    MainThread::Drain();
    Time::detail::BeginFrame();
    if (Time::Scale() > 0) {
        Time::detail::BeginFixedStep();
        Steps::Start();
        Steps::Run(world.fixed, "its fixed step failed", [](Component& c) { c.FixedUpdate(); });
        scheduler::RunFixedStep();
        Time::detail::EndFixedStep();
    }
    RunAll(TheLoop().input);
    // Again, for components that appeared in the fixed step or through input. One that first
    // appears during Update isn't started yet, so LateUpdate skips it in this frame.
    Steps::Start();
    Steps::Run(world.updating, "its update failed", [](Component& c) { c.Update(); });
    scheduler::RunFrame();
    Steps::Run(world.late, "its late update failed", [](Component& c) { c.LateUpdate(); });
    RunAll(TheLoop().last);
    scheduler::RunEndOfFrame();
    world.Sweep();
    // Taken out first, because a Reset in one of these calls clears the loop's own list. Calls
    // added now wait for the end of the next frame.
    auto between = std::exchange(TheLoop().between, {});
    RunAll(between);
}

void RunFrames(int count) {
    while (count-- > 0) Frame();
}

void Loop::AddInput(std::function<void()> step) { TheLoop().input.push_back(std::move(step)); }
void Loop::AddLast(std::function<void()> step) { TheLoop().last.push_back(std::move(step)); }
void Loop::AfterFrame(std::function<void()> call) { TheLoop().between.push_back(std::move(call)); }
void Loop::RequestQuit() { TheLoop().quitting = true; }
bool Loop::IsQuitting() { return TheLoop().quitting; }
void Loop::Pause(bool paused) {
    Steps::Tell("its pause failed", [=](Component& c) { c.Paused(paused); });
}
void Loop::Focus(bool focused) {
    Steps::Tell("its focus failed", [=](Component& c) { c.Focused(focused); });
}

void OnReset(std::function<void()> reset) { TheLoop().resets.push_back(std::move(reset)); }

void Reset() {
    Steps::Tell("quitting failed", [](Component& c) { c.Quitting(); });
    for (SceneObject* root : SceneRoots()) Destroy(root);
    TheWorld().Sweep();
    TheLoop().input.clear(), TheLoop().last.clear(), TheLoop().between.clear();
    // The functions stay registered, so they are called again at the next Reset.
    RunAll(TheLoop().resets);
    scheduler::Reset();
    TheWorld().scenes.clear();
    Time::detail::Reset();
    TheLoop().quitting = false;
}

}  // namespace engine
