// Measures what a scene costs in each frame. Updating 10,000 components should take at most 3 times as long as a loop
// of virtual calls. 10,000 waiting routines should add at most 10 microseconds to a frame.
#include <benchmark/benchmark.h>

#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/Loop.h"

namespace {

constexpr int Count = 10000;

struct Plain {
    virtual ~Plain() = default;
    virtual void Update() = 0;
};
struct PlainCounter : Plain {
    int calls = 0;
    void Update() override { benchmark::DoNotOptimize(++calls); }
};

void VirtualCalls(benchmark::State& state) {
    std::vector<std::unique_ptr<Plain>> all;
    for (int i = 0; i < Count; ++i) all.push_back(std::make_unique<PlainCounter>());
    for (auto _ : state)
        for (auto& one : all) one->Update();
}
BENCHMARK(VirtualCalls)->Unit(benchmark::kMicrosecond);

struct Counter : Component {
    int calls = 0;
    void Update() override { benchmark::DoNotOptimize(++calls); }
};

void ComponentUpdates(benchmark::State& state) {
    for (int i = 0; i < Count; ++i) SceneObject::New("Counter")->Add<Counter>();
    engine::Frame();
    for (auto _ : state) engine::Frame();
    engine::Reset();
}
BENCHMARK(ComponentUpdates)->Unit(benchmark::kMicrosecond);

// Calls the components' Update in a plain loop, to compare it with a frame of the scene.
void VirtualCallsOfComponents(benchmark::State& state) {
    std::vector<Component*> all;
    for (int i = 0; i < Count; ++i) all.push_back(SceneObject::New("Counter")->Add<Counter>());
    for (auto _ : state)
        for (Component* one : all) one->Update();
    engine::Reset();
}
BENCHMARK(VirtualCallsOfComponents)->Unit(benchmark::kMicrosecond);

void FrameWithoutRoutines(benchmark::State& state) {
    for (auto _ : state) engine::Frame();
    engine::Reset();
}
BENCHMARK(FrameWithoutRoutines)->Unit(benchmark::kMicrosecond);

struct Sleeper : Component {
    void Start() override { StartRoutine(Sleep()); }
    Routine Sleep() { co_await Seconds(1e9); }
};

void FrameWithWaitingRoutines(benchmark::State& state) {
    for (int i = 0; i < Count; ++i) SceneObject::New("Sleeper")->Add<Sleeper>();
    engine::Frame();
    for (auto _ : state) engine::Frame();
    engine::Reset();
}
BENCHMARK(FrameWithWaitingRoutines)->Unit(benchmark::kMicrosecond);

}  // namespace
