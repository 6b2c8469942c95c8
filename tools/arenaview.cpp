// Shows an arena with two robots in it: arenaview OUT.png ARENA [ROBOT [ROBOT [CLIP [CLIP [SECONDS [QUALITY]]]]]]
// "none" leaves a robot out: the pictures of the story's places (TexturesUI/Arenas) are such ones, half as large. Those
// of the loading screen (TexturesUI/Menu/Loading) have both.
#include <cstdio>

#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"

int main(int count, char** arguments) {
    if (count < 3) return std::puts("arenaview OUT.png ARENA [ROBOT [ROBOT [CLIP [CLIP [SECONDS [QUALITY]]]]]]"), 2;
    auto argument = [&](int i, const char* fallback) { return std::string(count > i ? arguments[i] : fallback); };
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality(ParseInt(argument(8, "2"), 2)));
    SceneObject::New("Stage")->Add<ArenaStage>(argument(2, ""));
    RobotBody* robots[2] = {};
    for (int side : {0, 1}) {
        if (argument(3 + side, "") == "none") continue;
        SceneObject* robot = SceneObject::New("Robot");
        robot->transform.SetPosition({side ? 0.85f : -0.85f, 0, 0});
        robot->transform.SetAngles({0, side ? -90.0f : 90.0f, 0});
        robots[side] = robot->Add<RobotBody>(argument(3 + side, side ? "tavro" : "k7r"));
        robots[side]->SetMirrored(side);
        robots[side]->Play(argument(5 + side, "Stance"));
    }
    SceneObject* eye = SceneObject::New("Camera");
    eye->Add<engine::Camera>()->fieldOfView = 40;
    eye->transform.SetPosition({-0.4f, 1.9f, -6.2f});
    eye->transform.LookAt({0, 1.35f, 0});
    engine::RunFrames(240);
    float seconds = ParseFloat(argument(7, "0"), 0);
    for (int side : {0, 1})
        if (seconds > 0 && robots[side]) robots[side]->Show(argument(5 + side, "Stance"), seconds);
    for (int i = 0; i < 3; ++i) Window::DrawFrame();
    auto written = Window::Capture().Write(arguments[1]);
    std::printf("%d solids, %d calls, %.1f ms\n", Renderer::LastCount().solids, Renderer::LastCount().drawCalls,
                Window::DrawSeconds() * 1000);
    engine::Reset();
    Window::Close();
    return written ? 0 : 1;
}
