#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace engine {
class UIButton;
}

// GetPress is true for one frame, GetDown until the button is released. A press shortly before the button becomes
// usable counts as soon as it is.
class ActionButton : public Component {
public:
    bool ControlIsEnabled() const { return bIsControlEnabled; }
    void SetControlIsEnabled(bool enabled);
    void OnButtonPress();
    void OnButtionRelease() { bDown = false; }
    void OnKey(bool down);
    bool GetPress();
    bool GetDown();
    void ResetActionButtonStates() { bPressed = bDown = false; }

    void Created() override { bIsControlEnabled = false; }

    Ref<engine::UIButton> m_button;
    Key HotKey = Key::None;
    bool bPressed = false, bDown = false;

private:
    Routine ClearPress();
    bool IsUsable() const;
    bool bIsControlEnabled = true, isKeyHeld_ = false;
    double pressedAt_ = 0;
};
