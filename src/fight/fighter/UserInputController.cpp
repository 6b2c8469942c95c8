#include "fight/fighter/UserInputController.h"

#include "config/Localization.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/UserMovementController.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"

namespace {

// Seconds until a press for a special move expires; short, because the move is expensive.
constexpr float SpecialPressLasts = 0.2f;
constexpr float GuardTapSeconds = 0.3f;  // a guard button that is let go sooner was only tapped

const CommonFightData& FightData() { return FightTables::Current().m_CommonFightDataSO->CommonFightData; }
bool IsPressed(const Ref<ActionButton>& button) { return button && button->GetPress(); }

// A press for a special move may wait for the end of a dash, and until the robot's attack has landed.
bool SpecialMayWait(const AnimationController& robot) {
    bool isStriking = robot.IsInOffense() && (robot.SecondsUntilHit() > 0 || robot.blows.hasLanded);
    return isStriking || (robot.IsDashing() && !robot.MayBegin());
}

}  // namespace

void UserInputController::Update() {
    if (!Analog) return;
    ProcessInput();
    inputBuffer.UpdateInputBuffer();
    Analog->UpdateCustom();
}

// Whether presses are ignored, because the fight or the round is over. A stunned robot still takes input, so that a
// press in the last half second of the stun counts.
bool UserInputController::IsInputRefused() const {
    ZELTGameState fight = GameStateMachine::State;
    const AnimationController* other = playerAnimController->Opponent().Get();
    return fight == ZELTGameState::Win_Animation || fight == ZELTGameState::Tier_Victory_Scene ||
           fight == ZELTGameState::GameOver || fight == ZELTGameState::Round_End || !other || other->IsAboutToDie() ||
           other->IsGameAboutToGetOver() || playerAnimController->IsGameAboutToGetOver();
}

void UserInputController::ProcessInput() {
    if (!playerAnimController) return;
    AnimationController& robot = *playerAnimController;
    if (IsInputRefused()) {
        robot.SetBufferedState(CharacterState::None);
        specialAskedFor_ = 0;
        return ClearInputBuffer();
    }
    ProcessInputForBuffer();
    if (!SpecialMayWait(robot) && !robot.blows.IsStoppedByBlow()) ForgetSpecial();
    if (!robot.MayBegin()) {
        if (LeapsOutOfBlow()) {
            robot.SetState(CharacterState::DashBackward, 0.1f);
            return;
        }
        CheckForBufferedState();
        if (FlowsIntoSpecial()) return;
        KeepGuardPress();
        bool isGuardUp = block && block->GetDown() && !robot.HasBufferedState();
        bool isInTime = robot.blows.MayFlowOn() || (guardHeldFor_ > 0 && !hasTapped_ && robot.blows.MayGuardOpen());
        // The guard can follow a light attack that has landed. It can also stop a counterattack just before that lands.
        if (isGuardUp && isInTime) robot.SetState(BlockState(), 0.05f);
        return;
    }
    guardHeldFor_ = 0;
    if (AskForSpecial()) return;

    CharacterState asked = Movement();
    float fade = 0.1f;
    if (block && block->GetDown()) asked = BlockState(), fade = 0.05f;
    if (CharacterState action = AskedAction(); action != CharacterState::None) asked = action, specialAskedFor_ = 0;
    else if (robot.HasBufferedState()) return;
    if (asked != CharacterState::None) robot.SetState(asked, fade);
}

bool UserInputController::TakesSpecial() const {
    const AnimationController& robot = *playerAnimController;
    constexpr float surely = SpecialPressLasts - 2 * Time::FrameSeconds;
    bool isLying = robot.IsDown() && robot.GetState() != CharacterState::GetUp;
    bool follows = (robot.IsInOffense() && robot.blows.hasLanded) || robot.IsDashing();
    return follows || (!isLying && !robot.m_isInStunAnim && robot.SecondsUntilReady() < surely);
}

// If an expired press has waited for the opponent's attack, the screen says that it came too late.
void UserInputController::ForgetSpecial() {
    if (specialAskedFor_ <= 0 || (specialAskedFor_ -= Time::Delta()) > 0) return;
    if (std::exchange(wasForestalled_, false) && playerAnimController->battleGauge->CheckSpecailMoveAvailable())
        PanelGameNotificationEvents::OnWordEvent(1, Localize("k_RING_LATE"), false);
}

// Whether the player leaps back from a guard breaker although the robot attacks. The attack may have begun just when
// the warning appeared.
bool UserInputController::LeapsOutOfBlow() {
    const AnimationController &robot = *playerAnimController, &other = *robot.Opponent();
    bool isTold = other.IsInOffense() && other.SecondsUntilHit() > 0 && !CollisionController::CanGuardStop(other.state);
    return isTold && robot.IsInOffense() && robot.SecondsUntilHit() > 0 && !robot.blows.hasLanded &&
           AskedAction() == CharacterState::DashBackward;
}

// A guard that is pressed while the robot is busy still counts if the button is held.
void UserInputController::KeepGuardPress() {
    AnimationController& robot = *playerAnimController;
    bool isHeld = block && block->GetDown() && !robot.HasBufferedState();
    bool isTap = !isHeld && guardHeldFor_ > 0 && guardHeldFor_ < GuardTapSeconds;
    hasTapped_ = robot.blows.IsOpen() && (hasTapped_ || isTap);
    guardHeldFor_ = isHeld && (guardHeldFor_ > 0 || IsPressed(block)) ? guardHeldFor_ + Time::Delta() : 0;
    bool isBusy = robot.IsInOffense() || robot.IsInSpecialMoveFail() || robot.IsInAttackReaction() || robot.IsDashing();
    if (guardHeldFor_ > 0 && isBusy && !robot.m_isInStunAnim) robot.blows.guardsTill = Time::Now() + Blows::GuardSinks;
}

bool UserInputController::IsSpecialPressed() const {
    return Input::WasReleased(Key::F1) || Input::WasReleased(Key::F2) || Input::WasReleased(Key::F3) ||
           IsPressed(special);
}

bool UserInputController::FlowsIntoSpecial() {
    AnimationController& robot = *playerAnimController;
    bool isDue = specialAskedFor_ > 0 && robot.blows.MayFlowIntoSpecial() &&
                 GameStateMachine::State == ZELTGameState::Fight_With_AI &&
                 robot.footing.IsOpponentInRange(robot.battleGauge->GetSpecialmove());
    return isDue && AskForSpecial();
}

// A special move waits for an opponent that gets up, but not for one that still lies: the guard of that robot would be
// up by then.
bool UserInputController::RefuseSpecial() {
    const AnimationController& robot = *playerAnimController;
    if (specialAskedFor_ <= 0 || !robot.specials.IsOtherLying()) return false;
    specialAskedFor_ = 0;
    if (robot.battleGauge->CheckSpecailMoveAvailable())
        PanelGameNotificationEvents::OnWordEvent(1, Localize("k_INGAME_HE_LIES"), false);
    return true;
}

// Performs the special move that the gauge allows, if the player has pressed for it. It waits for an opponent's attack
// that is about to land. If the press expires, it costs nothing.
bool UserInputController::AskForSpecial() {
    AnimationController& robot = *playerAnimController;
    bool isPressed = IsSpecialPressed();
    if (isPressed) specialAskedFor_ = SpecialPressLasts;
    else if (IsPressed(block) || AskedAction() != CharacterState::None) specialAskedFor_ = 0;
    if (specialAskedFor_ <= 0) return false;
    if (robot.specials.IsForestalled() || robot.specials.IsOtherRising()) {
        specialAskedFor_ = SpecialPressLasts;
        wasForestalled_ = robot.specials.IsForestalled();
        return false;
    }
    wasForestalled_ = false;
    if (robot.IsHeldUp() || States::IsTagging(robot.Opponent()->state)) return true;
    if (RefuseSpecial()) return false;
    bool isAvailable = robot.battleGauge->CheckSpecailMoveAvailable();
    CharacterState special = robot.battleGauge->GetSpecialmove();
    bool mayWait = !isPressed || robot.IsDashing();
    bool isFar = isAvailable && !robot.footing.IsOpponentInRange(special);
    if (isFar && mayWait) return false;
    specialAskedFor_ = 0;
    if (!isAvailable) return false;
    InputBuffer::bIsSwipeEnable = true;
    robot.specials.PerformSpecialMove(special);
    return true;
}

CharacterState UserInputController::Movement() const {
    const AnimationController& robot = *playerAnimController;
    CharacterState otherwise =
        robot.IsInMovement() || robot.IsInBlock() ? CharacterState::Stance : CharacterState::None;
    if (!Analog->GetDown()) return otherwise;
    bool isAttacked = robot.Opponent()->IsInOffense();
    switch (Analog->GetAnalogState()) {
        case ANALOG_STATE::RIGHT:
            return CharacterState::Forward;
        case ANALOG_STATE::LEFT:  // going back from an attack guards against it
            return isAttacked ? CharacterState::BackwardBlock : CharacterState::Backward;
        case ANALOG_STATE::DOWN:
            return CharacterState::UpperBlock;
        default:
            return otherwise;
    }
}

CharacterState UserInputController::BlockState() const {
    if (!Analog->GetDown()) return CharacterState::UpperBlock;
    if (Analog->GetAnalogState() == ANALOG_STATE::RIGHT) return CharacterState::ForwardBlock;
    return Analog->GetAnalogState() == ANALOG_STATE::LEFT ? CharacterState::BackwardBlock : CharacterState::UpperBlock;
}

// If several keys are pressed, a heavy attack counts rather than a light one, and an attack rather than a dash.
CharacterState UserInputController::AskedAction() {
    if (CharacterState punch = AskedPunch(); punch != CharacterState::None) return punch;
    if (!Analog->GetDoubleTap()) return CharacterState::None;
    if (Analog->GetDoubleTapState() == ANALOG_STATE::RIGHT) return CharacterState::DashForward;
    return Analog->GetDoubleTapState() == ANALOG_STATE::LEFT ? CharacterState::DashBackward : CharacterState::None;
}

CharacterState UserInputController::AskedPunch() {
    if (IsPressed(rightPunch)) return Punch(InputControl::RightPunch, CharacterState::LeftUppercut);
    if (IsPressed(leftPunch)) return Punch(InputControl::LeftPunch, CharacterState::LeftPunch);
    return CharacterState::None;
}

CharacterState UserInputController::Punch(InputControl action, CharacterState otherwise) {
    CharacterState move = inputBuffer.CheckInputBufferMove();
    if (move == CharacterState::None && Analog->GetDown())
        move = CheckBasicCombo(action, ConvertJoystickState(Analog->GetAnalogState()));
    return move == CharacterState::None ? otherwise : move;
}

CharacterState UserInputController::CheckBasicCombo(InputControl actionKey, InputControl supportKey) {
    return FightData().GetControlMappingState(std::string(NameOf(supportKey)) + "+" + std::string(NameOf(actionKey)));
}

InputControl UserInputController::ConvertJoystickState(ANALOG_STATE state) {
    switch (state) {
        case ANALOG_STATE::RIGHT:
            return InputControl::Right;
        case ANALOG_STATE::UP:
            return InputControl::Up;
        case ANALOG_STATE::LEFT:
            return InputControl::Left;
        case ANALOG_STATE::DOWN:
            return InputControl::Down;
        default:
            return InputControl::None;
    }
}

void UserInputController::ProcessInputForBuffer() {
    InputControl direction = ConvertJoystickState(Analog->GetAnalogState());
    if (Analog->StateChange() && direction != InputControl::None) inputBuffer.PushInputBuffer(direction);
    if (IsPressed(leftPunch)) inputBuffer.PushInputBuffer(InputControl::LeftPunch);
    if (IsPressed(rightPunch)) inputBuffer.PushInputBuffer(InputControl::RightPunch);
    if (IsPressed(block)) inputBuffer.PushInputBuffer(InputControl::Block);
}

// Remembers what the player presses while the robot is busy. Taps during a special move belong to its quick-time event.
void UserInputController::CheckForBufferedState() {
    AnimationController& robot = *playerAnimController;
    if (robot.state == CharacterState::None) return;
    CharacterState asked = AskedAction();
    bool isSpecial = IsSpecialPressed() && GameStateMachine::State != ZELTGameState::Special;
    if (asked == CharacterState::None && !isSpecial && !IsPressed(block)) return;
    specialAskedFor_ = isSpecial ? SpecialPressLasts : 0;
    RefuseSpecial();
    if (robot.blows.IsOpenForLong()) asked = CharacterState::None;
    std::string key = std::string(NameOf(robot.state)) + "," + std::string(NameOf(asked));
    bool isMapped = FightData().isStateBaseBufferMappingListContainsKey(key);
    robot.SetBufferedState(isMapped ? FightData().GetStateBaseBufferMappingState(key) : asked);
}
