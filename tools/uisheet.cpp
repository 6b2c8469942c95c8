// Draws layouts with their samples: uisheet FILE.png [WIDTHxHEIGHT] LAYOUT...
#include <cstdio>

#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"

int main(int count, char** arguments) {
    if (count < 3) return std::puts("uisheet FILE.png [WIDTHxHEIGHT] LAYOUT..."), 2;
    Window::Options options;
    options.offscreen = true;
    options.width = 1920, options.height = 1080;
    int first = std::sscanf(arguments[2], "%dx%d", &options.width, &options.height) == 2 ? 3 : 2;
    UIRoot::Get();
    if (!Window::Open(options)) return 1;
    Layout::SetPreview(true);
    for (int i = first; i < count; ++i) Layout::Create(arguments[i], nullptr);
    engine::Frame();
    auto written = Window::Capture().Write(arguments[1]);
    if (!written) std::puts(written.Error().c_str());
    engine::Reset();
    Window::Close();
    return written ? 0 : 1;
}
