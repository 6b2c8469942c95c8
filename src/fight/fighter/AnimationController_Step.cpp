#include <algorithm>
#include <glm/geometric.hpp>

#include "core/AbilityTypes.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"

// The two robots that fight each other step together, so that their order in the scene gives neither an advantage.
void AnimationController::FixedUpdate() {
    if (!Fight::Current().IsInRing()) return;
    AnimationController* other = Opponent().Get();
    bool isPair = other && other->Opponent() == this && other->IsRunning();
    if (isPair && !IsUserRobot()) return;  // the player's robot makes the step for both
    if (blows.hitStop > 0) {
        blows.hitStop -= Time::Delta();
        if (isPair) other->blows.hitStop = blows.hitStop;
        return;
    }
    BeginStep();
    if (isPair) {
        other->BeginStep();
        Blows::ExchangeBlows(*this, *other);
        other->EndStep();
    } else {
        blows.StrikeIfDue();
    }
    EndStep();
}

void AnimationController::BeginStep() {
    motion = myMoveSet->clips.Advance(Time::Delta());
    footing.Measure();
    blows.StepGuard();
    blows.StepJump();
    abilities.UpdateAbilities();
    footing.FaceOpponent();
}

void AnimationController::EndStep() {
    if (CanStrike()) specials.LandFailed(), CheckReadyToActState();
    blows.AnnounceOpen();
    StateTransition();
    if (!States::IsBeaten(state) && !gameOver) ProcessBufferState();
    footing.MovementUsingRootMotionStateMachine(motion.forward, motion.up);
}

bool AnimationController::CanStrike() const {
    return !IsGameAboutToGetOver() && Opponent() && !Opponent()->IsGameAboutToGetOver() &&
           m_HealthManager->m_CurrentHealth > 0 && GameStateMachine::State != ZELTGameState::Round_End;
}

void AnimationController::Update() {
    footing.Measure();
    if ((dodgeTick += Time::Delta()) >= 1) dodgeTick -= 1, OneSecTickFun();
    if (state != CharacterState::Stance) return;
    m_fCurrentIdelTime += Time::Delta();
    if (m_fCurrentIdelTime < IdelThresholdTime) return;
    m_fCurrentIdelTime = 0;
    m_eCharacterMoveSequenceList.clear();
}

void AnimationController::CheckReadyToActState() {
    if (!mechanimanimState || blows.IsPausing()) return;
    const SpecialMoves& opponents = Opponent()->specials;
    if (IsInBlock() && opponents.IsOnItsWay() && opponents.WillBeGuarded()) return;
    animTime = myMoveSet->GetCurrentAnimationTime();
    bool isPlayersTaunt = state == CharacterState::InfightTaunt && IsUserRobot();
    if (animTime < Info(state)->animOverFrameTime - ReadyEarly && !isPlayersTaunt) return;
    bIsReadyToAct = true;
    blows.hitsInARow = 0;
}

bool AnimationController::MayBegin() const {
    return bIsReadyToAct && !m_isInStunAnim && GameStateMachine::State == ZELTGameState::Fight_With_AI &&
           !IsInSpecialMoveSuccess() && !IsInRipOffAction();
}

bool AnimationController::MayBeginSoon(float within) const {
    bool isBusy = IsInOffense() || IsInAttackReaction() || IsInBlockReaction() || IsInBlock() || IsInIdle();
    return MayBegin() || (isBusy && !IsDown() && !m_isInStunAnim && SecondsUntilReady() < within);
}

bool AnimationController::IsHeldUp() const {
    return blows.IsStoppedByBlow() || GameStateMachine::State == ZELTGameState::GetIn_GetOut || !Opponent() ||
           Opponent()->m_HealthManager->m_CurrentHealth <= 0.5f;
}

bool AnimationController::KeepsPresses() const {
    bool hasJustEnded = IsInIdle();
    return IsHeldUp() || (!bIsReadyToAct && (IsInOffense() || hasJustEnded));
}

// An attack that was pressed early is useless if the opponent has fallen since and won't be up in time.
static bool IsInVain(const AnimationInfo* blow, const AnimationController& other) {
    return blow && States::IsOffensive(blow->state) && other.IsDown() &&
           (other.GetState() != CharacterState::GetUp || other.SecondsUntilReady() > blow->hitFrameTime);
}

void AnimationController::ProcessBufferState() {
    if (!HasBufferedState() || IsHeldUp()) return;
    bufferedFor -= Time::Delta();
    constexpr float JustPressed = 0.2f;  // seconds
    bool isOld = bufferedFor < TIME_LIMIT_FOR_BUFFERED_STATE - JustPressed;
    if (MayBegin() && isOld && IsInVain(Info(bufferedState), *Opponent())) bufferedState = CharacterState::None;
    else if (MayBegin() || blows.MayFlowInto(bufferedState))
        SetState(std::exchange(bufferedState, CharacterState::None), 0.1f);
    else if (bufferedFor < 0 && !KeepsPresses()) bufferedState = CharacterState::None;
}

void AnimationController::StateTransition() {
    const AnimationInfo* info = Info(state);
    if (!info || (myMoveSet->IsAnimationPlaying() && !ending.GoesDownNow())) return;
    if (info->nextState == CharacterState::None) {
        bool isLast = States::IsVictory(state) ||
                      (IsUserRobot() && States::IsOneOf(state, CharacterState::FallDown, CharacterState::Corpse) &&
                       !Fight::Current().teams.CanSwap(true));
        if (isLast) GameStateMachine::SetState(ZELTGameState::GameOver);
        return;
    }
    if (!Fight::Current().bIsTimerOverDuringSpecial) abilities.CheckForAbilityTriggersAtMoveEnd();
    if (IsThisGetOut(state)) return Fight::Current().teams.DisableRobot(PlayerType());
    if (IsThisGetIn(state)) {
        myMoveSet->SetRootMotion(true);
        Fight::Current().teams.DisableRobot(PlayerType());
    }
    if (IsInSpecialMoveSuccess() || IsInSpecialMoveReaction()) {
        IsInSpecialMoveSuccess() ? specials.EndSpecialMove() : specials.EndSpecialReaction();
        if (m_isInStunAnim && !IsCharacterDead()) GoOnStunned(0);
        return;
    }
    if (info->nextState == CharacterState::Win) return ending.WinAfterClip();
    if (m_isInStunAnim) return GoOnStunned(0.1f);
    SetState(info->nextState, 0.1f);
}

void AnimationController::ReportDodges() const {
    PanelGamePlayerEvents::OnUpdateDodgeMeterEvent(IsUserRobot(), float(currentDodgeAvailable) / maxDodgeAvailable);
}

void AnimationController::DecDCounter() {
    if (currentDodgeAvailable == maxDodgeAvailable) DodgeRegenCounter = 0;
    currentDodgeAvailable = std::max(0, currentDodgeAvailable - 1);
    ReportDodges();
    AnimationController* other = Opponent().Get();
    if (!other || !other->IsInOffense()) return;
    abilities.RaiseTrigger(eAbilityTriggerType::DODGE_SUCCESS);
    abilities.RaiseTrigger(eAbilityTriggerType::ALL);
}

void AnimationController::OneSecTickFun() {
    if (currentDodgeAvailable >= maxDodgeAvailable || DodgeRegenCounter >= DodgeRegenTime) return;
    if (++DodgeRegenCounter < DodgeRegenTime) return;
    ++currentDodgeAvailable;
    if (currentDodgeAvailable < maxDodgeAvailable) DodgeRegenCounter = 0;
    ReportDodges();
}
