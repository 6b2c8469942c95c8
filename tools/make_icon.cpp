// Draws the program's icon, a robot's face, in the sizes that desktops need: make_icon FOLDER
#include <cmath>
#include <cstdio>

#include "engine/base/Files.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotPortrait.h"

namespace {

constexpr int Side = 1024;

Picture Framed(const Picture& face) {
    constexpr float Round = Side * 0.2f, Rim = Side * 0.022f;
    const Color upper{0.16f, 0.42f, 0.78f, 1}, lower{0.03f, 0.06f, 0.16f, 1}, rim{1, 0.77f, 0.2f, 1};
    auto beyond = [](int at) { return std::max({0.0f, Round - at, at - (Side - Round)}); };
    Picture icon(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x) {
            float edge = Round - std::hypot(beyond(x), beyond(y));
            icon.Set(x, y, Lerp(upper, lower, float(y) / Side));
            icon.Blend(x, y, edge < Rim ? rim : face.Get(x, y));
            icon.Set(x, y, icon.Get(x, y).WithAlpha(std::clamp(edge, 0.0f, 1.0f)));
        }
    return icon;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::puts("make_icon FOLDER"), 2;
    if (!Window::Open({.offscreen = true})) return 1;
    Picture icon = Framed(RobotPortrait::Take("k7r", RobotPortrait::Frame::Face, Side, Side));
    bool good = true;
    for (int side : {48, 64, 128, 256, 512}) {
        std::string size = std::to_string(side);
        std::string file = std::string(arguments[1]) + "/" + size + "x" + size + "/apps/iron-night.png";
        Files::MakeFolder(file.substr(0, file.rfind('/')));
        good &= bool(icon.Resized(side, side).Write(file));
    }
    engine::Reset();
    Window::Close();
    return good ? 0 : 1;
}
