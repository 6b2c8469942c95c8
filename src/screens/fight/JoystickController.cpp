#include "screens/fight/JoystickController.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/UserInputController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"

LAYOUT_CLASS(DpadJoystick);

void DpadJoystick::Bound() {
    for (std::size_t i = 0; i < std::min(NavigationButton.size(), isDown.size()); ++i) {
        NavigationButton[i]->sound.clear();
        NavigationButton[i]->Get<UICollider>()->OnPress.Add(this, [this, i](bool down) {
            isDown[i] = down;
            if (!down) return;
            pressedIn[i] = Time::FrameCount();
            OnTap(ANALOG_STATE(i + 1));
        });
    }
}

ANALOG_STATE DpadJoystick::GetAnalogState() const {
    for (std::size_t i = isDown.size(); i > 0; --i)
        if (isDown[i - 1] || pressedIn[i - 1] == Time::FrameCount()) return ANALOG_STATE(i);
    return ANALOG_STATE::NULL_;
}

LAYOUT_CLASS(JoystickController);

static constexpr float DoubleTapSeconds = 0.35f;

Event<bool> JoystickController::OnFTUEControlEnableEvent, JoystickController::OnGameResumeEvent;
Ref<JoystickController> JoystickController::Instance;

JoystickMovement::JoystickMovement(JoystickController* panel) : joystick(panel) {}
ANALOG_STATE JoystickMovement::GetAnalogState() { return joystick ? joystick->JoyStickState() : ANALOG_STATE::NULL_; }
void JoystickMovement::UpdateCustom() {
    if (joystick) joystick->RememberState(), read = joystick->DoubleTapState();
}
bool JoystickMovement::StateChange() { return joystick && joystick->StateChange(); }
ANALOG_STATE JoystickMovement::GetDoubleTapState() {
    ANALOG_STATE tapped = joystick ? joystick->DoubleTapState() : ANALOG_STATE::NULL_;
    return tapped == read ? ANALOG_STATE::NULL_ : tapped;
}

void JoystickController::InitializePanel() {
    Instance = this;
    movement = Object().Add<JoystickMovement>(this);
    touchArea->Object().GetOrAdd<UICollider>()->OnPress.Add(this, &JoystickController::Press);
    Input::OnFinger.Add(this, [this](const Finger& lifted) {
        if (lifted.phase == FingerPhase::Ended && lifted.id == finger) Release();
    });
    PanelGameControlsEvents::OnControlEnableEvent.Add(this, &JoystickController::OnControlEnable);
    PanelGameControlsEvents::OnSetUiHandlesEvent.Add(this, &JoystickController::OnSetUiHandles);
    PanelGameControlsEvents::OnButtonsShownEvent.Add(this, [this](bool show) {
        for (auto* steers : {&_StaticJoyStick->Object(), &dpad->Object()})
            TweenAlpha::Begin(steers, Object().IsActiveInScene() ? 0.3f : 0, show ? 1 : 0);
    });
    dpad->OnTap.Add(this, [this](ANALOG_STATE direction) {
        if (!m_bStopJoystickFunction) DidDoubleTap(direction, true, true);
    });
    PlayerControls::OnChange.Add(this, &JoystickController::SetJoyStickType);
    home = _StaticJoyStick->transform().LocalPosition();
    SetJoyStickType();
    OnGameResumeEvent.Add(this, &JoystickController::OnGameResume);
    OnFTUEControlEnableEvent.Add(this, &JoystickController::OnControlEnable);
    PanelIngameTutorialEvents::OnJoyStickStopEvent.Add(
        this, [this](bool stop) { stop ? StopJoyStickFunction() : EnableJoyStickFunction(); });
    EnableJoyStickFunction();
    Release();
}

ANALOG_STATE JoystickController::DoubleTapState() const {
    for (int k = 1; k < 5; ++k)
        if (timeLastTapped[std::size_t(k)].isDoubleTap) return ANALOG_STATE(k);
    return ANALOG_STATE::NULL_;
}

void JoystickController::Enter(ANALOG_STATE direction, bool wailFor2Pulse) {
    DidDoubleTap(direction, wailFor2Pulse, direction == State || direction == stateBeforeTouchRelease);
    State = direction;
}

void JoystickController::DidDoubleTap(ANALOG_STATE k, bool wailFor2Pulse, bool isSame) {
    StateInfo& info = timeLastTapped[std::size_t(k)];
    double previous = std::exchange(info._lastClickTime, Time::Now());
    info.isDoubleTap = isSame && Time::Now() < previous + DoubleTapSeconds;
    if (info.isDoubleTap) StartRoutine(ResetPulse(k, wailFor2Pulse));
}

// Forgets the tap, so that a third tap doesn't form another double tap.
Routine JoystickController::ResetPulse(ANALOG_STATE k, bool wailFor2Pulse) {
    co_await EndOfFrame();
    if (wailFor2Pulse) co_await EndOfFrame();
    timeLastTapped[std::size_t(k)] = {};
}

void JoystickController::onTouchUP() {
    if (State != ANALOG_STATE::NULL_) stateBeforeTouchRelease = State;
    State = ANALOG_STATE::NULL_;
}

void JoystickController::SetJoyStickType() {
    steering = PlayerControls::GetSteering();
    _StaticJoyStick->Object().SetActive(steering != PlayerControls::Steering::BUTTONS);
    dpad->Object().SetActive(steering == PlayerControls::Steering::BUTTONS);
}

void JoystickController::Release() {
    finger = -1;
    _StaticJoyStick->transform().SetLocalPosition(home);
    CentreThumb();
}
void JoystickController::CentreThumb() {
    touched = keyed = ANALOG_STATE::NULL_;
    thumb->transform.SetLocalPosition({0, 0, 0});
    onTouchUP();
}

// Centres the stick after an interruption. A direction that the player still holds moves the robot on, but doesn't
// count as the second tap of a double tap.
void JoystickController::SteerAnew() {
    CentreThumb();
    stateBeforeTouchRelease = ANALOG_STATE::NULL_;
}

void JoystickController::Press(bool down) {
    bool isIgnored =
        m_bStopJoystickFunction || InputBuffer::bIsSwipeEnable || steering == PlayerControls::Steering::BUTTONS;
    if (!down || isIgnored) return;
    finger = UITouch::Current().id;
    glm::vec2 point = UITouch::Current().position;
    if (steering == PlayerControls::Steering::FINGER) _StaticJoyStick->transform().SetPosition({point, 0});
    MoveThumb(point);
}

void JoystickController::MoveThumb(glm::vec2 point) {
    glm::vec2 way = point - glm::vec2(_StaticJoyStick->transform().Position());
    float length = glm::length(way), reach = _StaticJoyStick->Width() / 2;
    thumb->transform.SetLocalPosition({length > reach ? way / length * reach : way, 0});
    Steer(touched, GetTouchDirectionWithRespectToJoystick(way));
}

void JoystickController::Steer(ANALOG_STATE& before, ANALOG_STATE direction) {
    if (std::exchange(before, direction) == direction) return;
    if (direction == ANALOG_STATE::NULL_) onTouchUP();
    else Enter(direction, true);
}

// The direction from the joystick's centre to a touch. Only a touch close to the centre has none, so that the thumb
// needn't move far.
ANALOG_STATE JoystickController::GetTouchDirectionWithRespectToJoystick(glm::vec2 way) const {
    float rest = _StaticJoyStick->Width() * 0.2f;
    if (std::abs(way.x) >= rest) return way.x > 0 ? ANALOG_STATE::RIGHT : ANALOG_STATE::LEFT;
    if (std::abs(way.y) <= rest) return ANALOG_STATE::NULL_;
    return way.y > 0 ? ANALOG_STATE::UP : ANALOG_STATE::DOWN;
}

void JoystickController::Update() {
    if (m_bStopJoystickFunction) return;
    if (const Finger* held = finger >= 0 ? Input::FindFinger(finger) : nullptr) MoveThumb(held->position);
    if (steering == PlayerControls::Steering::BUTTONS) ReadButtons();
    ReadKeys();
}

void JoystickController::ReadButtons() {
    ANALOG_STATE direction = dpad->GetAnalogState();
    if (std::exchange(touched, direction) == direction) return;
    if (direction == ANALOG_STATE::NULL_) onTouchUP();
    else State = direction;
}

void JoystickController::ReadKeys() {
    auto held = [](Key arrow, Key usual, Key pad) {
        return std::ranges::any_of(std::array{arrow, PlayerControls::Chosen(usual), pad}, [](Key key) {
            return Input::IsHeld(key) || Input::WasPressed(key);  // also counts a tap that was shorter than a frame
        });
    };
    glm::vec2 stick = Input::Stick(0);
    ANALOG_STATE direction = ANALOG_STATE::NULL_;
    if (held(Key::Up, Key::W, Key::PadUp) || stick.y > 0.6f) direction = ANALOG_STATE::UP;
    if (held(Key::Down, Key::S, Key::PadDown) || stick.y < -0.6f) direction = ANALOG_STATE::DOWN;
    if (held(Key::Left, Key::A, Key::PadLeft) || stick.x < -0.5f) direction = ANALOG_STATE::LEFT;
    if (held(Key::Right, Key::D, Key::PadRight) || stick.x > 0.5f) direction = ANALOG_STATE::RIGHT;
    Steer(keyed, direction);
}

void JoystickController::StopJoyStickFunction() {
    m_objJoystickBlockImage->SetActive(true);
    dpad->SetControlIsEnabled(false);
    m_bStopJoystickFunction = true;
    SteerAnew();
}
void JoystickController::EnableJoyStickFunction() {
    m_objJoystickBlockImage->SetActive(false);
    dpad->SetControlIsEnabled(true);
    m_bStopJoystickFunction = false;
}

void JoystickController::OnControlEnable(bool val) {
    Object().SetActive(val);
    SetActive(objKeys, !Input::HasTouch());
    if (val) SteerAnew();
}

void JoystickController::OnSetUiHandles() {
    ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    if (!team) return;
    for (auto& robot : team->PlayerList())
        if (robot->InputContoller()) robot->InputContoller()->Analog = movement;
}

void JoystickController::OnGameResume(bool) {
    const ZELTTagManager& teams = Fight::Current().teams;
    auto staged = [](const AnimationController* robot) { return robot && robot->isInCenamaticActionOrReaction(); };
    ZELTGameState fight = GameStateMachine::State;
    bool steers = Fight::Current().IsGoingOn() && !Fight::Current().isTearing &&
                  (fight == ZELTGameState::Fight_With_AI || fight == ZELTGameState::GetIn_GetOut) &&
                  !staged(teams.GetCurrentPlayer()) && !staged(teams.GetCurrentOpponent());
    Object().SetActive(steers);
    if (!steers) return;
    PanelIngameTutorialEvents::onJoySticEnableEvent();
    SteerAnew();
}
