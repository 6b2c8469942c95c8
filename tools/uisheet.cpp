// Draws layouts with their sample data.
//   uisheet FILE.png [WIDTHxHEIGHT] LAYOUT...   these layouts, one over the other
//   uisheet FOLDER                              sheets with all layouts, for windows of four shapes; also
//                                               prints warnings about faults such as texts that don't fit
//   uisheet larger ...                          the same for a player with larger text
#include <cstdio>
#include <string_view>

#include "engine/base/Files.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UIRoot.h"

namespace {

constexpr int Columns = 4, Height = 432, Gap = 8;

bool OpenWindow(int width, int height) {
    Window::Options options;
    options.offscreen = true;
    options.width = width, options.height = height;
    return Window::Open(options);
}

void Save(const Picture& picture, const std::string& file) {
    if (auto written = picture.Write(file); !written) std::puts(written.Error().c_str());
}

bool HasPicture(const std::string& layout) { return layout.find("Style/") == layout.npos; }

void DrawSheet(const std::string& folder, int widthOfScreen) {
    int width = widthOfScreen * Height / 1080, index = 0;
    std::vector<std::string> layouts = Layout::All();
    std::erase_if(layouts, [](const std::string& name) { return !HasPicture(name); });
    int rows = (int(layouts.size()) + Columns - 1) / Columns;
    Picture sheet(Columns * (width + Gap), rows * (Height + Gap), Color{0.2f, 0.22f, 0.26f, 1});
    if (!OpenWindow(width, Height)) return;
    for (const std::string& name : layouts) {
        SceneObject* object = Layout::Create(name, nullptr);
        engine::Frame();
        sheet.Put(Window::Capture(), index % Columns * (width + Gap), index / Columns * (Height + Gap));
        for (const std::string& warning : Layout::Warnings(*object))
            std::printf("%s at %dx1080: %s\n", name.c_str(), widthOfScreen, warning.c_str());
        Destroy(object);
        engine::Frame();
        ++index;
    }
    Window::Close();
    Save(sheet, folder + "/layouts-" + std::to_string(widthOfScreen) + "x1080.png");
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 2 && arguments[1] == std::string_view("larger")) UILabel::SetLarger(true), --count, ++arguments;
    if (count < 2) return std::puts("uisheet [larger] FILE.png [WIDTHxHEIGHT] LAYOUT... | uisheet [larger] FOLDER"), 2;
    UIRoot::Get();
    Layout::SetPreview(true);
    if (count == 2) {
        Files::MakeFolder(arguments[1]);
        for (int width : {1920, 1440, 1728, 2520}) DrawSheet(arguments[1], width);
    } else {
        int width = 1920, height = 1080;
        int first = std::sscanf(arguments[2], "%dx%d", &width, &height) == 2 ? 3 : 2;
        if (!OpenWindow(width, height)) return 1;
        for (int i = first; i < count; ++i) Layout::Create(arguments[i], nullptr);
        engine::Frame();
        Save(Window::Capture(), arguments[1]);
        Window::Close();
    }
    engine::Reset();
    return 0;
}
