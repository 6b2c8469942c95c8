#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"

// --- The fixed step. Both robots on the floor step together, so that neither gains by its place in the scene.

void AnimationController::FixedUpdate() {
    if (!Fight::Current().IsInRing()) return;
    AnimationController* other = opponentAnimController.Get();
    bool isPair = other && other->opponentAnimController == this && other->IsRunning();
    if (isPair && !IsUserRobot()) return;  // the player's robot steps both
    if (hitStop > 0) {
        hitStop -= Time::Delta();
        if (isPair) other->hitStop = hitStop;
        return;
    }
    BeginStep();
    if (isPair) {
        other->BeginStep();
        ExchangeBlows(*this, *other);
        other->EndStep();
    } else if (CanStrike()) {
        CheckForHitFrame();
    }
    EndStep();
}

void AnimationController::BeginStep() {
    motion = myMoveSet->clips.Advance(Time::Delta());
    dist_between = MeasureDistance();
    UpdateAbilities();
    FaceOpponent();
}

void AnimationController::EndStep() {
    if (CanStrike()) CheckReadyToActState();
    StateTransition();
    if (!States::IsBeaten(state) && !gameOver) ProcessBufferState();
    MovementUsingRootMotionStateMachine(motion.forward, motion.up);
}

bool AnimationController::CanStrike() const {
    return !IsGameAboutToGetOver() && opponentAnimController && !opponentAnimController->IsGameAboutToGetOver() &&
           m_HealthManager->m_CurrentHealth > 0 && GameStateMachine::State != ZELTGameState::Round_End;
}

void AnimationController::Update() {
    dist_between = MeasureDistance();
    if ((dodgeTick += Time::Delta()) >= 1) dodgeTick -= 1, OneSecTickFun();
    if (state != CharacterState::Stance) return;
    m_fCurrentIdelTime += Time::Delta();
    if (m_fCurrentIdelTime < IdelThresholdTime) return;
    m_fCurrentIdelTime = 0;
    m_eCharacterMoveSequenceList.clear();
}

// --- Abilities

void AnimationController::UpdateAbilities() {
    ZELTGameState fight = GameStateMachine::State;
    bool isRunning =
        fight == ZELTGameState::Init || fight == ZELTGameState::Fight_With_AI || fight == ZELTGameState::Special;
    bool isWaitingForTheEnd = !IsUserRobot() && IsAboutToDie();
    if (Fight::Current().stage == Fight::Stage::Opening || !isRunning || isWaitingForTheEnd) return;

    const ABILITY_VARIABLES& rules = GameVariables::Instance().AbilityVariables;
    if (abilityTimeInterval) {
        abilityTimeIntervalTracker += Time::Delta();
        if (abilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL) {
            m_CharacterDetailsRef->CheckForAbilityTriggers(playerNum, eAbilityTriggerType::TIME_INTERVAL, false);
            abilityTimeIntervalTracker = 0;
        }
    }
    if (powerAbilityTimeInterval) {
        powerAbilityTimeIntervalTracker += Time::Delta();
        if (powerAbilityTimeIntervalTracker >= rules.ABILITY_TIME_INTERVAL_POWER_TRIGGER) {
            m_CharacterDetailsRef->CheckForPowerTriggerTimeInterval();
            powerAbilityTimeIntervalTracker = 0;
        }
    }
    m_CharacterDetailsRef->AbilitiesUpdate(playerNum);
}

// --- Facing

bool AnimationController::MustFaceOpponent() const {
    auto isShown = [](CharacterState s) { return s == CharacterState::Intro || States::IsVictory(s); };
    const AnimationController* other = opponentAnimController.Get();
    return other && GameStateMachine::State == ZELTGameState::Fight_With_AI && !isShown(state) &&
           !isShown(other->state) && !IsInSpecialMoveSuccess() && !other->IsInSpecialMoveSuccess() &&
           !IsInRipOffAction() && !IsInRipOffReaction();
}

void AnimationController::FaceOpponent() {
    if (!MustFaceOpponent()) return;
    glm::vec3 line = opponent->transform.Position() - transform().Position();
    line.y = 0;
    float length = glm::length(line);
    if (length < 1e-6f || glm::dot(transform().Forward(), line) > 0.99999f * length) return;
    glm::quat look = glm::angleAxis(std::atan2(line.x, line.z), glm::vec3(0, 1, 0));
    transform().SetRotation(glm::slerp(transform().Rotation(), look, std::min(1.0f, Time::Delta() * 50)));
}

// --- Ready again

void AnimationController::CheckReadyToActState() {
    if (!mechanimanimState) return;
    if (hitSuccessSince < delayAfterSuccessiveHits) {  // a run of hits is followed by a pause
        hitSuccessSince += Time::Delta();
        return;
    }
    if (hitSuccessCount >= maxHitSuccess) hitSuccessCount = 0;
    animTime = myMoveSet->GetCurrentAnimationTime();
    bool isPlayersTaunt = state == CharacterState::InfightTaunt && IsUserRobot();  // it gives way to any key
    if (animTime < Info(state)->animOverFrameTime - 0.05f && !isPlayersTaunt) return;
    bIsReadyToAct = true;
    hitsInARow = 0;
}

void AnimationController::ProcessBufferState() {
    bool isBuffered = bufferedState != CharacterState::None;
    bool isOther = States::IsOffensive(bufferedState) && bufferedState != state;
    if (isBuffered && (bIsReadyToAct || (isOther && MayFlowOn())) && opponentAnimController &&
        opponentAnimController->m_HealthManager->m_CurrentHealth > 0.5f) {
        SetState(bufferedState, 0.1f);
        SetBufferedState(CharacterState::None);
    }
    if (Time::Now() > bufferFlushTime) SetBufferedState(CharacterState::None);
}

// --- A clip has ended

void AnimationController::StateTransition() {
    const AnimationInfo* info = Info(state);
    if (!info || (myMoveSet->IsAnimationPlaying() && !GoesDownNow())) return;
    if (info->nextState == CharacterState::None) {
        bool isLast = States::IsVictory(state) ||
                      (IsUserRobot() && States::IsOneOf(state, CharacterState::FallDown, CharacterState::Corpse));
        if (isLast) GameStateMachine::SetState(ZELTGameState::GameOver);
        return;
    }
    if (!Fight::Current().bIsTimerOverDuringSpecial) CheckForAbilityTriggersAtMoveEnd();
    if (IsThisGetOut(state)) return Fight::Current().teams.DisableRobot(m_ePlayerType);
    if (IsThisGetIn(state)) {
        myMoveSet->SetRootMotion(true);
        Fight::Current().teams.DisableRobot(m_ePlayerType);
    }
    if (IsInSpecialMoveSuccess()) return EndSpecialMove();
    if (IsInSpecialMoveReaction()) return EndSpecialReaction();
    if (info->nextState == CharacterState::Win) return WinAfterClip();
    SetState(m_isInStunAnim ? CharacterState::Stun : info->nextState, 0.1f);
}

// --- Movement along the floor's line. A clip brings its way with it; a blow pushes back.

void AnimationController::MovementUsingRootMotionStateMachine(float forward, float up) {
    engine::Transform& place = transform();
    if (!myMoveSet->isRootMotionOn || state == CharacterState::Intro || States::IsVictory(state)) {
        if (forward != 0 || up != 0) place.SetPosition(place.Position() + place.Forward() * forward + place.Up() * up);
        return;
    }
    float step = forward == 0 ? 0 : place.Forward().x * forward;
    if (mechanimanimState) {
        animTime = mechanimanimState->secondsPlayed;
        float away = IsUserRobot() ? -1 : 1;
        if (animTime != 0 && animTime <= dashBackTime) dashBackValue.x = away * Time::Delta() * dashBackRate;
    }
    if (IsInDash()) step *= m_fDashSpeedMultiplier;
    step += std::exchange(dashBackValue, glm::vec3(0)).x;
    if (step == 0) return;

    bool isGoingBack = IsInBackwardMovement() || IsInBackwardBlock() || IsInBlockReaction();
    if (IsBlockedByOpponent(step)) return;
    PushAttacker(step);
    if (IsBlockedByRing(step, isGoingBack ? 0.5f : std::abs(step))) {
        if (!IsUserRobot()) isRobotCollidingRing = true;
        if (observer) observer->Collided();
        return;
    }
    Move(step);
}

// A blocker who gives way takes the attacker's push; at the wall the attacker himself is thrown back further.
void AnimationController::PushAttacker(float& step) {
    AnimationController* other = opponentAnimController.Get();
    if (!other) return;
    if ((IsInBlock() || IsInBlockReaction()) && other->IsInOffense()) other->dashBackValue.x = -step;
    if (IsInOffense() && other->IsInReaction() && other->isRobotCollidingRing && step < 0) step *= 2;
}

void AnimationController::Move(float step) {
    glm::vec3 now = transform().Position(), next = now + glm::vec3(step, 0, 0);
    if (opponent) {
        glm::vec3 there = opponent->transform.Position();
        float distance = glm::distance(next, there);
        bool isParting = distance > glm::distance(now, there);
        float room = IsInOffense() ? Info(state)->hitDist : 0;
        if (distance <= capsuleRadius + opponentAnimController->capsuleRadius + room && !isParting) return;
        if (distance >= MAX_DISTANCE_BETWEEN_ROBOTS && (IsInBackwardMovement() || IsInBackwardBlock())) return;
    }
    transform().SetPosition(next);
}

bool AnimationController::IsBlockedByOpponent(float step) const {
    const AnimationController* other = opponentAnimController.Get();
    if (!other || !other->isColliderEnabled || !isColliderEnabled) return false;
    float gap = other->transform().Position().x - transform().Position().x;
    float reach = capsuleRadius + other->capsuleRadius;
    bool isTowards = gap * step > 0, isInside = std::abs(gap) < reach;
    return isTowards && !isInside && std::abs(gap) - std::abs(step) < reach;
}

bool AnimationController::IsBlockedByRing(float step, float reach) const {
    float there = std::abs(transform().Position().x + std::copysign(reach, step)) + defaultCapsuleRadius;
    return transform().Position().x * step > 0 && there > RingHalfLength;
}

void AnimationController::ResetPosition() {
    for (AnimationController* fighter : {this, opponentAnimController.Get()}) {
        if (!fighter || !fighter->InitialTransform) continue;
        glm::vec3 place = fighter->InitialTransform->transform.Position();
        place.y = fighter->transform().Position().y;
        fighter->transform().SetPosition(place);
        fighter->transform().SetRotation(fighter->InitialTransform->transform.Rotation());
    }
    ResetCamera();
}
