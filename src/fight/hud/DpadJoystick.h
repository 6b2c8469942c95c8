#pragma once
#include <vector>

#include "engine/input/Input.h"
#include "fight/fighter/UserMovementController.h"

namespace engine {
class UIButton;
}

// One of the four buttons of the direction pad.
class NavigationButton : public Component {
public:
    explicit NavigationButton(ANALOG_STATE direction = ANALOG_STATE::NULL_) : m_eButtonDirection(direction) {}

    void OnButtonPress();
    void OnButtionRelease() { bPressed = bDown = false; }
    void OnDoubleClick();
    bool GetPress();
    bool GetDown();
    bool ISDoubleTap() const { return bDoubleTap; }
    ANALOG_STATE GetDirection() const { return m_eButtonDirection; }
    void ResetActionButtonStates() { bPressed = bDown = false; }
    void CheckForKeyInput();
    bool ControlIsEnabled() const { return bIsControlEnabled; }
    void SetControlIsEnabled(bool enabled);

    void Created() override;

    Ref<engine::UIButton> m_button;
    Key HotKey = Key::None;
    ANALOG_STATE m_eButtonDirection;

private:
    Routine ClearPress();
    Routine ClearDoubleTap();
    bool bIsControlEnabled = true, bPressed = false, bDown = false, bDoubleTap = false;
};

// Steers with four buttons instead of the stick. Of several that are held the last one counts.
class DpadJoystick : public UserMovementController {
public:
    ANALOG_STATE GetAnalogState() override { return State; }
    bool GetDown() override;
    void UpdateCustom() override;
    bool StateChange() override { return State != prevState && GetDown(); }
    bool GetDoubleTap() override { return GetDoubleTapState() != ANALOG_STATE::NULL_; }
    ANALOG_STATE GetDoubleTapState() override;
    void UpdateState();
    bool ControlIsEnabled() const { return bIsControlEnabled; }
    void SetControlIsEnabled(bool enabled) { bIsControlEnabled = enabled; }

    void Created() override;

private:
    ANALOG_STATE State = ANALOG_STATE::NULL_, prevState = ANALOG_STATE::NULL_;
    bool bIsControlEnabled = true;
    std::vector<Ref<NavigationButton>> NavigationButtonList;
};
