#pragma once
#include <array>
#include <cstdint>

#include "fight/FightTypes.h"
#include "fight/fighter/UserMovementController.h"
#include "ui/PanelBase.h"
#include "ui/settings/PlayerControls.h"

class JoystickController;

// Four buttons that steer: right, up, left and down.
class DpadJoystick : public engine::UIView {
public:
    void SetControlIsEnabled(bool isEnabled) {
        for (auto& button : NavigationButton) button->SetEnabled(isEnabled);
    }
    ANALOG_STATE GetAnalogState() const;  // of several that are held, the last one in that order
    Event<ANALOG_STATE> OnTap;

private:
    WIDGETS(UIButton, NavigationButton);
    void Bound() override;

    std::array<bool, 4> isDown{};
    std::array<std::uint64_t, 4> pressedIn{};  // that frame: a tap may be shorter than one
};

// What the player's robots read of the joystick: a panel can't be both.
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
    ANALOG_STATE read = ANALOG_STATE::NULL_;  // a double tap that is told for longer still leaps once
};

// The stick on the left of the screen, or the four buttons in its place: they walk, back off and block; the same
// direction twice dashes. The arrow keys, A, S, D and W, and a game pad's stick steer as well. Each finger counts for
// itself: one on the attack side changes nothing here.
class JoystickController : public PanelBase {
public:
    static Event<bool /*show*/> OnFTUEControlEnableEvent;
    static Event<bool> OnGameResumeEvent;  // the pause is over
    static Ref<JoystickController> Instance;

    ANALOG_STATE JoyStickState() const { return State; }
    ANALOG_STATE DoubleTapState() const;
    bool StateChange() const { return State != prevState && State != ANALOG_STATE::NULL_; }
    void RememberState() { prevState = State; }
    SceneObject& StaticJoyStickObj() const { return _StaticJoyStick->Object(); }

    // A direction has been entered. wailFor2Pulse: a double tap is told for two frames.
    void Enter(ANALOG_STATE direction, bool wailFor2Pulse);
    void onTouchUP();
    void StopJoyStickFunction();
    void EnableJoyStickFunction();

    void Update() override;

private:
    WIDGET(UIWidget, _StaticJoyStick);
    WIDGET(DpadJoystick, dpad);  // in its place, for who wants buttons
    WIDGET(SceneObject, thumb);
    WIDGET(UIWidget, touchArea);
    WIDGET(SceneObject, m_objJoystickBlockImage);
    WIDGET(SceneObject, objKeys, Optional);  // on a desktop: which keys steer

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
    int finger = -1;  // that holds the stick
    PlayerControls::Steering steering = PlayerControls::Steering::STICK;
    glm::vec3 home{0};  // of the stick, while no finger has called it elsewhere
};
