// Shows several robots in a row, or robots in a clip as a strip of frames.
//   robotview OUT.png all [CLIP [SECONDS]]    every robot at one moment of a clip; all+OUTFIT: in an outfit
//   robotview OUT.png ROBOT[,ROBOT..] [CLIP [FRAMES [BODY]]]
//   robotview OUT.png ROBOT[,ROBOT..]|all Faces    the faces from the front, large
// CLIP may be a list of moments with a column for each: Stance@0.2,Forward@0.1,LeftPunch_action@0.2
// With a BODY, such as k7r, all robots have that body, in black. This shows whether they move differently.
#include <cstdio>
#include <filesystem>

#include "WhichRobots.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/body/RobotPortrait.h"
#include "fight/body/RobotPose.h"

namespace {

Picture Shoot(const std::string& robot, const std::string& clip, float seconds, int width, int height, float turn,
              const std::string& shape) {
    if (clip == "Faces") return RobotPortrait::Take(robot, RobotPortrait::Frame::Face, width, height, "Portrait", 0, 0);
    SceneObject* object = SceneObject::New(robot);
    object->transform.SetLocalAngles({0, turn, 0});
    auto* body = object->Add<RobotBody>(shape.empty() ? robot : shape);
    auto mover = RobotLook::Find(robot);
    Pose pose = RobotMotion::At(clip, seconds, 0, *mover, false);
    RobotMotion::Breathe(pose, seconds, *mover);
    body->Show(clip, seconds);
    body->SetPose(pose);
    SceneObject* eye = SceneObject::New("Camera");
    auto* camera = eye->Add<engine::Camera>();
    camera->fieldOfView = 30;
    float tall = std::max(body->Look().height, 2.2f) * (height < width ? 1.12f : 1);
    eye->transform.SetPosition({0, tall * 0.6f, -tall * 2.45f});
    eye->transform.LookAt({0, tall * 0.47f, 0});
    engine::DrawList list;
    for (auto* piece : object->GetAllInChildren<RobotPiece>()) piece->AddTo(list);
    Picture picture = Renderer::Portrait(list, *camera, width, height);
    Destroy(object), Destroy(eye);
    return picture;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::puts("robotview OUT.png ROBOT|all [CLIP [FRAMES|SECONDS]]"), 2;
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    std::string who = arguments[2], clip = count > 3 ? arguments[3] : "Stance", shape = count > 5 ? arguments[5] : "";
    std::vector<std::string> moments = Split(clip, ",");
    bool isList = clip.find('@') != clip.npos, isAll = who.starts_with("all");
    float number = isList ? float(moments.size()) : count > 4 ? ParseFloat(arguments[4], 8) : isAll ? 0.0f : 8.0f;
    std::vector<std::string> robots = WhichRobots(who);
    int frames = isAll || count < 4 || clip == "Faces" ? 1 : int(number),
        columns = frames > 1 ? frames : std::min(int(robots.size()), 8);
    int rows = frames > 1 ? int(robots.size()) : (int(robots.size()) + columns - 1) / columns;
    int width = isList ? 200 : 1920 / std::max(columns, 4), height = int(float(width) * (frames > 1 ? 0.95f : 1.3f));
    Picture sheet(width * columns, height * rows, Color{0.16f, 0.17f, 0.2f});
    for (int i = 0; i < int(robots.size()) * frames; ++i) {
        std::string shown = isList ? moments[std::size_t(i % frames)] : clip;
        float length = PoseBook::Get().Find(clip)->length;
        float seconds = frames > 1 ? length * float(i % frames) / float(frames - 1) : number;
        if (std::size_t at = shown.find('@'); at != shown.npos)
            seconds = ParseFloat(shown.substr(at + 1), 0), shown.resize(at);
        Picture shot =
            Shoot(robots[std::size_t(i / frames)], shown, seconds, width, height, frames > 1 ? 115.0f : 150.0f, shape);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                sheet.Blend(i % columns * width + x, i / columns * height + y,
                            shape.empty() ? shot.Get(x, y) : Color{0.9f, 0.9f, 0.9f, shot.Get(x, y).a});
    }
    auto written = sheet.Write(arguments[1]);
    engine::Reset();
    Window::Close();
    return written ? 0 : (std::puts(written.Error().c_str()), 1);
}
