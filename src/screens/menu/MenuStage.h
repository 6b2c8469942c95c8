#pragma once
#include <string>

#include "engine/scene/Component.h"

class MenuCharacterController;

// The workshop behind the menus, with a robot on its turntable. Without a window there is none.
class MenuStage : public Component {
public:
    static MenuStage* Get();  // made on first use in a scene; null without a window
    void ShowRobot(const std::string& prefabName);
    void Turn(float degrees);  // the table

    void Created() override;
    void Update() override;

private:
    Ref<SceneObject> table_, eye_;
    Ref<MenuCharacterController> robot_;
    float tall_ = 2.4f;  // the robot; the eye keeps its distance
};
