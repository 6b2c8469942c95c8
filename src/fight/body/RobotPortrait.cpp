#include "fight/body/RobotPortrait.h"

#include <glm/trigonometric.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"

static bool ReachesTop(const Picture& picture) {
    for (int x = 0; x < picture.Width(); ++x)
        if (picture.Get(x, 0).a > 0.1f) return true;
    return false;
}

Picture RobotPortrait::Take(const std::string& look, Frame frame, int width, int height, std::string_view clip,
                            float seconds, float turn) {
    SceneObject* robot = SceneObject::New(look);
    robot->transform.SetLocalAngles({0, 180 + turn, 0});
    auto* body = robot->Add<RobotBody>(look);
    body->Show(clip, seconds);
    float tall = body->Look().height, head = body->Joint(RobotSkeleton::Head)->transform.Position().y;
    struct {
        float middle, high;  // in metres; the part of the robot that is visible
    } seen[] = {
        {head - tall * 0.005f, tall * 0.52f}, {head + tall * 0.065f, tall * 0.24f}, {tall * 0.47f, tall * 1.2f}};
    auto [middle, high] = seen[int(frame)];
    if (frame == Frame::Whole && tall < 2.2f) middle = 1.04f, high = 2.64f;  // so that small robots look small
    SceneObject* eye = SceneObject::New("Eye");
    auto* camera = eye->Add<engine::Camera>();
    camera->fieldOfView = 24;
    auto take = [&] {
        eye->transform.SetPosition({0, middle + high * 0.08f, -high / 2 / std::tan(glm::radians(12.0f))});
        eye->transform.LookAt({0, middle, 0});
        engine::DrawList list;
        list.eye = eye->transform.Position();
        for (auto* piece : robot->GetAllInChildren<RobotPiece>()) piece->AddTo(list);
        return Renderer::Portrait(list, *camera, width, height);
    };
    Picture picture = take();
    for (float more = high * 0.05f; frame == Frame::Bust && ReachesTop(picture) && high < tall; picture = take())
        high += more, middle += more / 2;
    Destroy(robot), Destroy(eye);
    return picture;
}
