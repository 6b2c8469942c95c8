// What a shown fight costs on one core before the driver draws it: two robots moved joint by joint, a full house, and the
// list of all solids. It must stay under 4 milliseconds.
#include <benchmark/benchmark.h>

#include "engine/render/Drawable.h"
#include "engine/scene/Loop.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"

static void ShownFightFrame(benchmark::State& state) {
    SceneObject::New("Stage")->Add<ArenaStage>("Stadium");
    for (float side : {-1.0f, 1.0f}) {
        SceneObject* robot = SceneObject::New("Robot");
        robot->transform.SetPosition({side, 0, 0});
        robot->Add<RobotBody>(side < 0 ? "karvanth" : "dazuvaz")->Play("Stance");
    }
    std::size_t solids = 0;
    for (auto _ : state) {
        engine::Frame();
        engine::DrawList list;
        for (engine::Drawable* drawable : engine::Drawable::All())
            if (drawable->IsRunning()) drawable->AddTo(list);
        solids = list.items.size();
        benchmark::DoNotOptimize(list.items.data());
    }
    state.counters["solids"] = double(solids);
    engine::Reset();
}
BENCHMARK(ShownFightFrame)->Unit(benchmark::kMillisecond);

// The plain thing beside it: the same frame without robots, crowd or list.
static void EmptyFrame(benchmark::State& state) {
    for (auto _ : state) engine::Frame();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMillisecond);
