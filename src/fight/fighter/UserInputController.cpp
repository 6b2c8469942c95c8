#include "fight/fighter/UserInputController.h"

#include "config/Localization.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/ActionButton.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/UserMovementController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"
#include "ui/events/TutorialEvents.h"

namespace {

constexpr float SpecialWaits = 0.2f;  // seconds: nobody pays a whole bar for what he wanted before

const CommonFightData& FightData() { return Fight::Current().tables.m_CommonFightDataSO->CommonFightData; }
bool IsPressed(const Ref<ActionButton>& button) { return button && button->GetPress(); }

// For the end of a leap, and for what a blow does that is on its way.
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

// Not while the robot is stunned: what is pressed in the last half second of that begins right after it.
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
        bool isInTime = robot.blows.MayFlowOn() || (guardsNext_ && robot.blows.MayGuardOpen());
        if (isGuardUp && isInTime) robot.SetState(BlockState(), 0.05f);  // a light blow has landed, or an answer comes
        return;
    }
    guardsNext_ = false;
    if (AskForSpecial()) return;

    CharacterState asked = Movement();
    float fade = 0.1f;
    if (block && block->GetDown()) asked = BlockState(), fade = 0.05f;
    if (CharacterState action = AskedAction(); action != CharacterState::None) asked = action, specialAskedFor_ = 0;
    else if (robot.HasBufferedState()) return;  // it begins in this frame
    if (asked != CharacterState::None) robot.SetState(asked, fade);
}

bool UserInputController::TakesSpecial() const {
    const AnimationController& robot = *playerAnimController;
    constexpr float surely = SpecialWaits - 2 * Time::FrameSeconds;
    bool isLying = robot.IsDown() && robot.GetState() != CharacterState::GetUp;
    bool follows = (robot.IsInOffense() && robot.blows.hasLanded) || robot.IsDashing();
    return follows || (!isLying && !robot.m_isInStunAnim && robot.SecondsUntilReady() < surely);
}

// The blow that it has waited for has hit: by now it would meet a guard.
void UserInputController::ForgetSpecial() {
    if (specialAskedFor_ <= 0 || (specialAskedFor_ -= Time::Delta()) > 0) return;
    if (std::exchange(wasForestalled_, false) && playerAnimController->battleGauge->CheckSpecailMoveAvailable())
        PanelGameNotificationEvents::OnWordEvent(1, Localize("k_RING_LATE"), false);
}

// Who reads that he is to leap back may have raised his own arm in the same moment.
bool UserInputController::LeapsOutOfBlow() {
    const AnimationController &robot = *playerAnimController, &other = *robot.Opponent();
    bool isTold = other.IsInOffense() && other.SecondsUntilHit() > 0 && !CollisionController::CanGuardStop(other.state);
    return isTold && robot.IsInOffense() && robot.SecondsUntilHit() > 0 && !robot.blows.hasLanded &&
           AskedAction() == CharacterState::DashBackward;
}

// Who reads that he is to guard a special move, and does, isn't too late because his own blow or dash hasn't ended.
void UserInputController::KeepGuardPress() {
    AnimationController& robot = *playerAnimController;
    bool isHeld = block && block->GetDown() && !robot.HasBufferedState();
    guardsNext_ = isHeld && (guardsNext_ || IsPressed(block));
    bool isBusy = robot.IsInOffense() || robot.IsInSpecialMoveFail() || robot.IsInAttackReaction() || robot.IsDashing();
    if (guardsNext_ && isBusy && !robot.m_isInStunAnim) robot.blows.guardsTill = Time::Now() + Blows::GuardSinks;
}

bool UserInputController::IsSpecialPressed() const {
    return Input::WasReleased(Key::F1) || Input::WasReleased(Key::F2) || Input::WasReleased(Key::F3) ||
           IsPressed(special);
}

// Right after a blow that has landed: later it would meet a guard.
bool UserInputController::FlowsIntoSpecial() {
    AnimationController& robot = *playerAnimController;
    bool isDue = specialAskedFor_ > 0 && robot.blows.MayFlowIntoSpecial() &&
                 GameStateMachine::State == ZELTGameState::Fight_With_AI &&
                 robot.footing.IsOpponentInRange(robot.battleGauge->GetSpecialmove());
    return isDue && AskForSpecial();
}

// It waits for who gets up; whoever lies would have his guard up by then.
bool UserInputController::RefuseSpecial() {
    const AnimationController& robot = *playerAnimController;
    if (specialAskedFor_ <= 0 || !robot.specials.IsOtherLying()) return false;
    specialAskedFor_ = 0;
    if (robot.battleGauge->CheckSpecailMoveAvailable())
        PanelGameNotificationEvents::OnWordEvent(1, Localize("k_INGAME_HE_LIES"), false);
    return true;
}

// Whatever the gauge offers. A blow that is about to land comes first. One that was asked for early waits until the
// other one is in its reach, as long as it counts, and then costs nothing. Nor does one from too far away. Any other
// press takes its place.
bool UserInputController::AskForSpecial() {
    AnimationController& robot = *playerAnimController;
    bool isPressed = IsSpecialPressed();
    if (isPressed) specialAskedFor_ = SpecialWaits;
    else if (IsPressed(block) || AskedAction() != CharacterState::None) specialAskedFor_ = 0;
    if (specialAskedFor_ <= 0) return false;
    if (robot.specials.IsForestalled() || robot.specials.IsOtherRising()) {
        specialAskedFor_ = SpecialWaits;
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
    if (isFar && TutorialEvents::Tutorial() == eTutorial::NONE) {  // its button is grey; lessons lead them together
        PanelGameNotificationEvents::OnWordEvent(1, Localize("heavy_short_text"), false);
        return false;
    }
    if (!isAvailable) return false;
    InputBuffer::bIsSwipeEnable = true;
    robot.specials.PerformSpecialMove(special);
    return true;
}

// The same directions guard with the stick, its four buttons and the keys: nobody learns them twice.
CharacterState UserInputController::Movement() const {
    const AnimationController& robot = *playerAnimController;
    CharacterState otherwise =
        robot.IsInMovement() || robot.IsInBlock() ? CharacterState::Stance : CharacterState::None;
    if (!Analog->GetDown()) return otherwise;
    bool isAttacked = robot.Opponent()->IsInOffense();
    switch (Analog->GetAnalogState()) {
        case ANALOG_STATE::RIGHT:
            return CharacterState::Forward;
        case ANALOG_STATE::LEFT:  // going back from an attack blocks it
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

// --- Punches. Pressed together, the heavy one counts.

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

// Taps during a special move are for its mini-game. No press is lost because the table names no pair for it: then it
// follows as it was pressed.
void UserInputController::CheckForBufferedState() {
    AnimationController& robot = *playerAnimController;
    if (robot.state == CharacterState::None) return;
    CharacterState asked = AskedAction();
    bool isSpecial = IsSpecialPressed() && GameStateMachine::State != ZELTGameState::Special;
    if (asked == CharacterState::None && !isSpecial && !IsPressed(block)) return;
    specialAskedFor_ = isSpecial ? SpecialWaits : 0;
    RefuseSpecial();
    if (robot.blows.IsOpenForLong()) asked = CharacterState::None;
    std::string key = std::string(NameOf(robot.state)) + "," + std::string(NameOf(asked));
    bool isMapped = FightData().isStateBaseBufferMappingListContainsKey(key);
    robot.SetBufferedState(isMapped ? FightData().GetStateBaseBufferMappingState(key) : asked);
}
