// ShownFightFrame measures what one frame of a fight costs on one core before the graphics driver draws it: two moving
// robots, a full crowd, and the list of everything that is to be drawn. It must stay below 4 milliseconds.
#include <benchmark/benchmark.h>

#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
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

// Measures a whole frame of a fight, including the graphics driver's part, at 1280x720 and at each quality (0 low, 2
// high).
static void DrawnFightFrame(benchmark::State& state) {
    engine::Window::Options options;
    options.offscreen = true;
    if (!engine::Window::Open(options)) return state.SkipWithError("no OpenGL on this machine");
    engine::Renderer::SetQuality(engine::Renderer::Quality(state.range(0)));
    SceneObject::New("Stage")->Add<ArenaStage>("Stadium");
    for (float side : {-1.0f, 1.0f}) {
        SceneObject* robot = SceneObject::New("Robot");
        robot->transform.SetPosition({side, 0, 0});
        robot->transform.SetAngles({0, side * -90, 0});
        robot->Add<RobotBody>(side < 0 ? "karvanth" : "dazuvaz")->Play("Stance");
    }
    SceneObject* eye = SceneObject::New("Eye");
    eye->transform.SetPosition({0, 1.8f, -6});
    eye->transform.LookAt({0, 1.3f, 0});
    eye->Add<engine::Camera>();
    engine::Window::Step();
    for (auto _ : state) engine::Window::Step();
    engine::Reset();
    engine::Window::Close();
}
BENCHMARK(DrawnFightFrame)
    ->Arg(0)
    ->Arg(1)
    ->Arg(2)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

static void EmptyFrame(benchmark::State& state) {
    for (auto _ : state) engine::Frame();
}
BENCHMARK(EmptyFrame)->Unit(benchmark::kMillisecond);
