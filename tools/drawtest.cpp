// Draws text, sprites and a lit scene into a PNG: drawtest FILE.png [WIDTHxHEIGHT]
#include <cstdio>
#include <cstdlib>

#include "engine/render/Atlas.h"
#include "engine/render/Canvas.h"
#include "engine/render/Font.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"

namespace {

Picture Plate(int size, int round) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            auto beyond = [&](int at) { return std::max({0.0f, round - at - 0.5f, at + 0.5f - (size - round)}); };
            float edge = round - std::hypot(beyond(x), beyond(y));
            float rim = edge < 3 ? 1 : 0.55f + 0.2f * (1 - float(y) / size);
            picture.Set(x, y, Color{rim, rim, rim, std::clamp(edge, 0.0f, 1.0f)});
        }
    return picture;
}

void DrawWidgets(Canvas& canvas) {
    static Atlas atlas;
    static const Sprite& plate = atlas.Add("plate", Plate(64, 16));
    static const Sprite& sword = atlas.Add("sword", Font::Default()->Paint(Font::Icon("sword"), 96));
    static_cast<Sprite&>(const_cast<Sprite&>(plate)).borderLeft = 18;
    auto head = Font::Find("BebasNeue-Regular"), text = Font::Find("Play-Bold");
    Sprite frame = plate;
    frame.borderLeft = frame.borderRight = frame.borderTop = frame.borderBottom = 18;
    canvas.DrawSliced(frame, {-500, -100, -60, 60}, {Color{1, 0.6f, 0.1f}, Color{0.7f, 0.2f, 0.0f}});
    canvas.DrawPart(frame, {-500, -180, -60, -140}, {0, 0, 0.6f, 1}, Color{0.3f, 0.9f, 0.4f}, Look::Normal, true);
    canvas.Draw(sword, {20, -100, 116, -4});
    canvas.Draw(sword, {140, -100, 236, -4}, Color{1, 0.8f, 0.2f}, Look::Glow);
    canvas.DrawRadial(frame, {260, -100, 360, 0}, 0.7f, false, Color{0.4f, 0.7f, 1});
    canvas.Draw(frame, {390, -100, 490, 0}, Color{1, 0.3f, 0.3f}, Look::Round);
    TextStyle title({1, 0.95f, 0.6f}, {1, 0.5f, 0.1f});
    title.outline = 4, title.shadow = {0, -7};
    canvas.Text(*head, "ROUND 1  FIGHT!", {0, 240}, 170, title, 0);
    TextStyle button;
    button.outline = 2;
    canvas.Text(*text, "Upgrade " + Font::Icon("arrow-up-bold"), {-280, -34}, 48, button, 0);
    for (int i = 0; i < 6; ++i)
        canvas.Text(*text, "The quick robot jumps over the lazy one: 0123456789 AVAWA", {-500, -240.0f - i * 40},
                    14.0f + i * 4);
    canvas.PushClip({560, -300, 760, 100});
    canvas.SetTransform({0.9f, 0.3f, -0.3f, 0.9f, 600, -200});
    canvas.DrawSliced(frame, {0, 0, 300, 200}, Color{0.5f, 0.4f, 1});
    canvas.Text(*head, "CLIPPED", {20, 80}, 70, button);
    canvas.ResetTransform();
    canvas.PopClip();
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::puts("drawtest FILE.png [WIDTHxHEIGHT]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (count > 2) std::sscanf(arguments[2], "%dx%d", &options.width, &options.height);
    if (!Window::Open(options)) return 1;
    struct Listener : engine::Tracked {
    } listener;
    Window::OnDraw.Add(&listener, DrawWidgets);
    auto written = Window::Capture().Write(arguments[1]);
    if (!written) std::puts(written.Error().c_str());
    Window::Close();
    return written ? 0 : 1;
}
