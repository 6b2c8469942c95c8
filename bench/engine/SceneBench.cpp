// What the scene costs a frame, each beside the plain thing: the updates of components beside a loop of virtual calls
// (at most 3 times as long), waiting routines beside a frame without any (at most 10 microseconds more).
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

// The plain loop over the very same objects. Bare ones (above) are a quarter of their size and fit a nearer cache.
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
