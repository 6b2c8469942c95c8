// Shows an arena with two robots in it:
//   arenaview OUT.png ARENA [ROBOT [ROBOT [CLIP [CLIP [SECONDS [QUALITY [SHOT [EFFECT [SIZE]]]]]]]]]
// SHOT is the view: metres between the robots, x,y,z of the camera, the height that it looks at, and its angle. EFFECT
// is shown between the robots. SIZE is 1280x720 if none is given. "none" leaves a robot out.
// Some pictures of the game are made like this:
//   TexturesUI/Arenas (the story's places): without robots, at half the size
//   TexturesUI/Menu (the title): Stadium tavro k7r LeftPunch_action LeftPunch_action 0.24 2
//         3.46,-0.14,0.7,-4.5,1.28,39 super_heavy_attack 1920x1080
//   the loading screen, for example: ThePit rustfiend zada MenuFaceOff MenuFaceOff 0.5 2
//         2.4,0,0.8,-3.6,1.42,40 "" 1920x1080
//   backgrounds of lists and windows: Stands is Stadium 2,0,1.2,-3,2.35,44, and Skyline is Rooftop
//         2,0,2.6,-3,4.2,44
// Pictures for the whole screen are kept as .jpg, which is smaller than .png.
#include <array>
#include <cstdio>

#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/LineText.h"
#include "fight/arena/ArenaManager.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/vfx/EffectBook.h"
#include "fight/view/PostProcessingScriptable.h"

int main(int count, char** arguments) {
    if (count < 3)
        return std::puts(
                   "arenaview OUT.png ARENA [ROBOT [ROBOT [CLIP [CLIP [SECONDS [QUALITY [SHOT [EFFECT [SIZE]]]]]]]]]"),
               2;
    auto argument = [&](int i, const char* fallback) { return std::string(count > i ? arguments[i] : fallback); };
    std::array<float, 6> shot{1.7f, -0.4f, 1.9f, -6.2f, 1.35f, 40};
    if (!argument(9, "").empty()) engine::ReadNumbers(argument(9, ""), shot.data(), 6);
    auto [gap, x, y, z, height, view] = shot;
    Window::Options options;
    options.offscreen = true;
    std::vector<std::string> size = Split(argument(11, "1280x720"), "x");
    options.width = ParseInt(size.front(), options.width), options.height = ParseInt(size.back(), options.height);
    if (!Window::Open(options)) return 1;
    Renderer::SetQuality(Renderer::Quality(ParseInt(argument(8, "2"), 2)));
    SceneObject::New("Stage")->Add<ArenaStage>(argument(2, ""));
    RobotBody* robots[2] = {};
    for (int side : {0, 1}) {
        if (argument(3 + side, "") == "none") continue;
        SceneObject* robot = SceneObject::New("Robot");
        robot->transform.SetPosition({side ? gap / 2 : -gap / 2, 0, 0});
        robot->transform.SetAngles({0, side ? -90.0f : 90.0f, 0});
        robots[side] = robot->Add<RobotBody>(argument(3 + side, side ? "tavro" : "k7r"));
        robots[side]->SetMirrored(side);
        robots[side]->Play(argument(5 + side, "Stance"));
    }
    SceneObject* eye = SceneObject::New("Camera");
    eye->Add<engine::Camera>()->fieldOfView = view;
    eye->transform.SetPosition({x, y, z});
    eye->transform.LookAt({0, height, 0});
    auto* finish = eye->Add<PostProcessingScriptable>();
    finish->m_PPSettingsPath = PostProcessingScriptable::NormalPath;
    finish->RefreshAssets();
    Renderer::Look().focus = 1.3f - z;
    ArenaManager::AttachCharacterLight(*eye);
    engine::RunFrames(240);
    if (SceneObject* flash = EffectBook::Get().Build(argument(10, ""), nullptr)) {
        flash->transform.SetPosition({-0.1f, 1.78f, 0});
        flash->SetActive(true);
        engine::RunFrames(4);
    }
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
