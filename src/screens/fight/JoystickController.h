#pragma once
#include <array>
#include <cstdint>

#include "fight/FightTypes.h"
#include "fight/fighter/UserMovementController.h"
#include "ui/PanelBase.h"
#include "ui/settings/PlayerControls.h"

class JoystickController;

// Four buttons for directions: right, up, left and down.
class DpadJoystick : public engine::UIView {
public:
    void SetControlIsEnabled(bool isEnabled) {
        for (auto& button : NavigationButton) button->SetEnabled(isEnabled);
    }
    ANALOG_STATE GetAnalogState() const;  // if several are held, the last in the order right, up, left, down
    Event<ANALOG_STATE> OnTap;

private:
    WIDGETS(UIButton, NavigationButton);
    void Bound() override;

    std::array<bool, 4> isDown{};
    std::array<std::uint64_t, 4> pressedIn{};  // frame of the last press, because a tap can be shorter than a frame
};

// The joystick as the player's robots read it.
class JoystickMovement : public UserMovementController {
public:
    explicit JoystickMovement(JoystickController* panel);
    ANALOG_STATE GetAnalogState() override;
    bool GetDown() override { return GetAnalogState() != ANALOG_STATE::NULL_; }
    void UpdateCustom() override;
    bool StateChange() override;
    bool GetDoubleTap() override { return GetDoubleTapState() != ANALOG_STATE::NULL_; }
    ANALOG_STATE GetDoubleTapState() override;

private:
    Ref<JoystickController> joystick;
    // The double tap that was read last. A double tap can stay readable for two frames, but the robot dashes only once.
    ANALOG_STATE read = ANALOG_STATE::NULL_;
};

// The joystick on the left of the screen, or four buttons in its place.
class JoystickController : public PanelBase {
public:
    static Event<bool /*show*/> OnFTUEControlEnableEvent;
    static Event<bool> OnGameResumeEvent;
    static Ref<JoystickController> Instance;

    ANALOG_STATE JoyStickState() const { return State; }
    ANALOG_STATE DoubleTapState() const;
    bool StateChange() const { return State != prevState && State != ANALOG_STATE::NULL_; }
    void RememberState() { prevState = State; }
    SceneObject& StaticJoyStickObj() const { return _StaticJoyStick->Object(); }

    // Handles a new direction. With `wailFor2Pulse`, a double tap stays readable for two frames.
    void Enter(ANALOG_STATE direction, bool wailFor2Pulse);
    void onTouchUP();
    void StopJoyStickFunction();
    void EnableJoyStickFunction();

    void Update() override;

private:
    WIDGET(UIWidget, _StaticJoyStick);
    WIDGET(DpadJoystick, dpad);
    WIDGET(SceneObject, thumb);
    WIDGET(UIWidget, touchArea);
    WIDGET(SceneObject, m_objJoystickBlockImage);
    WIDGET(SceneObject, objKeys, Optional);

    void InitializePanel() override;

    struct StateInfo {
        double _lastClickTime = -9999;
        bool isDoubleTap = false;
    };
    void DidDoubleTap(ANALOG_STATE k, bool wailFor2Pulse, bool isSame);
    Routine ResetPulse(ANALOG_STATE k, bool wailFor2Pulse);
    void Press(bool down);
    void MoveThumb(glm::vec2 point);
    void Steer(ANALOG_STATE& before, ANALOG_STATE direction);
    ANALOG_STATE GetTouchDirectionWithRespectToJoystick(glm::vec2 way) const;
    void ReadButtons();
    void ReadKeys();
    void SetJoyStickType();
    void Release();
    void CentreThumb();
    void SteerAnew();
    void OnControlEnable(bool val);
    void OnSetUiHandles();
    void OnGameResume(bool);

    ANALOG_STATE State = ANALOG_STATE::NULL_, prevState = ANALOG_STATE::NULL_,
                 stateBeforeTouchRelease = ANALOG_STATE::NULL_, touched = ANALOG_STATE::NULL_,
                 keyed = ANALOG_STATE::NULL_;
    std::array<StateInfo, 5> timeLastTapped;
    Ref<JoystickMovement> movement;
    bool m_bStopJoystickFunction = false;
    int finger = -1;  // the finger that holds the stick
    PlayerControls::Steering steering = PlayerControls::Steering::STICK;
    glm::vec3 home{0};  // Usual position of the stick. It can also appear where a finger touches the screen.
};
