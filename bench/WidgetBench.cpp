// Our own work for one picture of the fullest screen: no graphics chip takes part.
#include <benchmark/benchmark.h>

#include "engine/render/Canvas.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"

static void DrawLargestLayout(benchmark::State& state) {
    Layout::SetPreview(true);
    std::string largest;
    std::size_t most = 0;
    for (const std::string& name : Layout::All()) {
        SceneObject* object = Layout::Create(name, nullptr);
        std::size_t count = object->GetAllInChildren<UIWidget>().size();
        if (count > most) most = count, largest = name;
        Destroy(object);
        engine::Frame();
    }
    Layout::Create(largest, nullptr);
    engine::Frame();
    Canvas canvas;
    for (auto _ : state) {
        engine::Frame();
        canvas.Begin(1920, 1080);
        UIRoot::Get().DrawAll(canvas);
        canvas.End();
    }
    state.SetLabel(largest + ", " + std::to_string(most) + " widgets, " + std::to_string(canvas.QuadCount()) +
                   " quads");
    engine::Reset();
}
BENCHMARK(DrawLargestLayout)->Unit(benchmark::kMicrosecond);
