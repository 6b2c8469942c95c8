#include "screens/menu/MenuStage.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/menu/MenuCharacterController.h"

MenuStage* MenuStage::Get() {
    static Ref<MenuStage> current;
    if (!current && Window::IsOpen()) current = SceneObject::New("MenuStage")->Add<MenuStage>();
    return current.Get();
}

// The table stands left of the middle: the right half of the screen belongs to the widgets.
void MenuStage::Created() {
    SceneObject::New("Stage", &Object())->Add<ArenaStage>("Menu");
    table_ = SceneObject::New("Table", &Object());
    eye_ = SceneObject::New("Eye", &Object());
    eye_->Add<engine::Camera>()->fieldOfView = 30;
}

void MenuStage::ShowRobot(const std::string& prefabName) {
    if (robot_ && robot_->IsUnit(prefabName)) return;
    if (robot_) Destroy(&robot_->Object());
    robot_ = MenuCharacterController::Make(prefabName, true, table_.Get());
    table_->transform.SetLocalAngles({0, 150, 0});
    if (auto* body = robot_ ? robot_->Get<RobotBody>() : nullptr) tall_ = std::max(body->Look().height, 2.2f);
}

void MenuStage::Turn(float degrees) {
    table_->transform.SetLocalAngles({0, table_->transform.LocalAngles().y + degrees, 0});
}

// A slow breath of the camera, so that the picture lives.
void MenuStage::Update() {
    float sway = std::sin(float(Time::Unscaled()) * 0.35f) * 0.08f;
    float away = tall_ * 3.1f, aside = away * 0.2f;
    eye_->transform.SetPosition({aside + sway, tall_ * 0.6f, -away});
    eye_->transform.LookAt({aside, tall_ * 0.44f, 0});
}
