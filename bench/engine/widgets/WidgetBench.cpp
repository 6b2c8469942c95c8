// Measures the processor's work to draw widgets.
#include <benchmark/benchmark.h>

#include <array>

#include "engine/render/Atlas.h"
#include "engine/render/Canvas.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISprite.h"

namespace {

void DrawWidgets(benchmark::State& state) {
    Canvas canvas;
    for (auto _ : state) {
        canvas.Begin(1920, 1080);
        UIRoot::Get().DrawAll(canvas);
        canvas.End();
    }
    state.counters["draw calls"] = canvas.DrawCalls();
    state.counters["quads"] = canvas.QuadCount();
}

void LargestLayout(benchmark::State& state) {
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
    DrawWidgets(state);
    state.SetLabel(largest + ", " + std::to_string(most) + " widgets");
    engine::Reset();
}
BENCHMARK(LargestLayout)->Unit(benchmark::kMicrosecond);

// Draws 2,000 widgets, of which every second one is a text. They should need at most 20 draw calls.
void SpritesAndLabels(benchmark::State& state) {
    SceneObject* root = &UIRoot::Get().Object();
    for (int i = 0; i < 2000; ++i) {
        SceneObject* object = SceneObject::New("Widget", root);
        UIWidget* widget = i % 2 ? static_cast<UIWidget*>(object->Add<UILabel>()) : object->Add<UISprite>();
        if (i % 2) object->Get<UILabel>()->SetText("Lv " + std::to_string(i));
        else object->Get<UISprite>()->SetSprite("SquadStar");
        widget->SetSize({30, 20});
        widget->SetPlace({float(i % 50) * 36 - 900, float(i / 50) * 24 - 500});
    }
    engine::Frame();
    DrawWidgets(state);
    engine::Reset();
}
BENCHMARK(SpritesAndLabels)->Unit(benchmark::kMicrosecond);

// Measures how long it takes to add a picture to an atlas.
void AnIconJoins(benchmark::State& state) {
    engine::Window::Open({.width = 1280, .height = 720, .offscreen = true});
    engine::Atlas icons;
    Picture icon(96, 96, Color::White);
    int count = 0;
    for (auto _ : state) benchmark::DoNotOptimize(icons.Add(std::to_string(count++), icon).texture->Handle());
    icons = {};
    engine::Window::Close();
}
BENCHMARK(AnIconJoins)->Unit(benchmark::kMicrosecond);

void PlainQuads(benchmark::State& state) {
    struct Corner {
        float x, y, u, v;
        std::array<float, 4> color;
    };
    std::vector<Corner> corners;
    for (auto _ : state) {
        corners.clear();
        for (int i = 0; i < 10000; ++i)
            for (int c = 0; c < 4; ++c)
                corners.push_back({float(i + c % 2), float(i + c / 2), float(c % 2), float(c / 2), {1, 1, 1, 1}});
        benchmark::DoNotOptimize(corners.data());
    }
}
BENCHMARK(PlainQuads)->Unit(benchmark::kMicrosecond);

}  // namespace
