#include "fight/fighter/Footing.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/trigonometric.hpp>
#include <utility>

#include "engine/scene/Time.h"
#include "fight/camera/GameCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/match/GameStateMachine.h"

namespace {
constexpr float MAX_DISTANCE_BETWEEN_ROBOTS_HIGHER = 20;
constexpr float percentageDash = 0.25f;  // for how long a hit pushes its victim back, as a share of the clip
// Metres by which an attack may go beyond its clip's own way, so that it doesn't fall short: normally; for a jab; at an
// open opponent, or as the end of a combo.
constexpr float NormalStepIn = 0.4f, JabStepIn = 0.6f, OpenStepIn = 1.7f;
constexpr float ReachMargin = 0.03f;  // metres by which an attack ends inside its reach
// Metres by which a guard breaker misses a robot that has leapt back.
constexpr float LeapMargin = 0.3f;

bool IsDash(CharacterState s) { return s == CharacterState::DashForward || s == CharacterState::DashBackward; }
float StepInOf(CharacterState attack) {
    return States::IsOneOf(attack, CharacterState::LeftPunch, CharacterState::LeftLowercut) ? JabStepIn : NormalStepIn;
}
bool IsGoingBack(CharacterState s) {
    return States::IsOneOf(s, CharacterState::Backward, CharacterState::DashBackward, CharacterState::BackwardBlock);
}
}  // namespace

float Footing::MeasureDistance() const {
    return Other() ? glm::distance(me.transform().Position(), Other()->transform().Position()) : 0;
}
Range::Is Footing::CurrentRange() const {
    return me.robotCategory ? me.robotCategory->GetRange(dist_between) : Range::Is::Out;
}
bool Footing::AttackWillHit() const {
    return me.robotCategory && me.robotCategory->IsMoveInRange(me.state, dist_before_state_change - StepInOf(me.state));
}
// A special move reaches an open opponent (see `Blows::IsOpen`) from any distance.
bool Footing::CanPerformSpecial(CharacterState special) const {
    const AnimationInfo* info = me.Info(special);
    return info && (Other()->blows.IsOpen() || dist_between <= info->hitRange + NormalStepIn);
}
bool Footing::IsOpponentInRange(CharacterState attack) const {
    if (States::IsSpecial(attack)) return CanPerformSpecial(attack);
    return me.robotCategory && me.robotCategory->WillMoveConnect(attack, dist_between);
}

// How far the attack would fall short of the opponent if only its clip moved the robot. 0 or less if it reaches.
// `played`: seconds of the clip that the robot's position already includes.
float Footing::MissingDistance(float played) const {
    const MoveData* move = me.robotCategory ? me.robotCategory->GetMove(me.state) : nullptr;
    const ClipRecord* clip = me.mechanimanimState;
    if (!move || !clip || !clip->clip) return 0;
    float step = Time::FrameSeconds * clip->speed;
    // The last step before the hit doesn't count, because the robot moves only after the hit was checked.
    float steps = std::ceil((me.HitFrameTime() - played) / step - 0.01f) - 1;
    float way = clip->clip->Forward(played + std::max(steps, 0.0f) * step) - clip->clip->Forward(played);
    return dist_between - way - move->hit.distance;
}
bool Footing::WillReach() const { return MissingDistance(me.myMoveSet->GetCurrentAnimationTime()) <= AllowedStepIn(); }

// How far the robot may still step forward for its attack, so that it doesn't fall just short.
float Footing::AllowedStepIn() const {
    return hasOpponentLeaptBack || Other()->state == CharacterState::DashBackward ? 0 : stepInLeft;
}

float Footing::StepIn() {
    float left = me.SecondsUntilHit();
    if (!me.IsInOffense() || left <= 0) return 0;
    // The robot's position doesn't include the clip's way of this step yet.
    const ClipRecord& clip = *me.mechanimanimState;
    float missing = MissingDistance(clip.secondsPlayed - Time::Delta() * clip.speed) + ReachMargin;
    if (missing <= 0 || missing > AllowedStepIn() + ReachMargin) return 0;
    float step = missing * std::min(Time::Delta() / left, 1.0f);
    stepInLeft -= step;
    return step;
}

bool Footing::IsOpponentSufficientlyAligned() {
    constexpr float MaxAngleAllowed = 40;
    glm::vec3 line = Other()->transform().Position() - me.transform().Position();
    float length = glm::length(line);
    float share = length > 0 ? glm::dot(me.transform().Forward(), line) / length : 1;
    angle_between = glm::degrees(std::acos(std::clamp(share, -1.0f, 1.0f)));
    return angle_between < MaxAngleAllowed || me.IsInSpecialMoveSuccess() || me.IsInSpecialMoveReaction();
}

void Footing::EnterState(CharacterState value) {
    FaceOpponentAtOnce();
    hasOpponentLeaptBack = false;
    dist_before_state_change = MeasureDistance();
    stepInLeft = me.blows.endsCombo || (Other() && Other()->blows.IsOpen()) ? OpenStepIn : StepInOf(value);
    MAX_DISTANCE_BETWEEN_ROBOTS =
        value == CharacterState::Intro ? MAX_DISTANCE_BETWEEN_ROBOTS_HIGHER : MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL;
}
void Footing::EnterClip(float length, float pushedBack) {
    dashBackTime = length * percentageDash;
    dashBackRate = dashBackTime > 0 ? pushedBack / dashBackTime : 0;
    SetDefaultCapsuleRadius();
}

void Footing::FaceOpponentAtOnce() {
    bool isFighting =
        GameStateMachine::State == ZELTGameState::Fight_With_AI || GameStateMachine::State == ZELTGameState::Special;
    if (!isFighting || !Other()) return;
    glm::vec3 there = Other()->transform().Position();
    there.y = me.transform().Position().y;
    me.transform().LookAt(there);
}

bool Footing::MustFaceOpponent() const {
    auto isShown = [](CharacterState s) { return s == CharacterState::Intro || States::IsVictory(s); };
    const AnimationController* other = Other().Get();
    return other && GameStateMachine::State == ZELTGameState::Fight_With_AI && !isShown(me.state) &&
           !isShown(other->state) && !me.IsInSpecialMoveSuccess() && !other->IsInSpecialMoveSuccess() &&
           !me.IsInRipOffAction() && !me.IsInRipOffReaction();
}

void Footing::FaceOpponent() {
    if (!MustFaceOpponent()) return;
    glm::vec3 line = Other()->transform().Position() - me.transform().Position();
    line.y = 0;
    float length = glm::length(line);
    if (length < 1e-6f || glm::dot(me.transform().Forward(), line) > 0.99999f * length) return;
    glm::quat look = glm::angleAxis(std::atan2(line.x, line.z), glm::vec3(0, 1, 0));
    me.transform().SetRotation(glm::slerp(me.transform().Rotation(), look, std::min(1.0f, Time::Delta() * 50)));
}

void Footing::MovementUsingRootMotionStateMachine(float forward, float up) {
    engine::Transform& place = me.transform();
    if (!me.myMoveSet->isRootMotionOn || me.state == CharacterState::Intro || States::IsVictory(me.state)) {
        if (forward != 0 || up != 0) place.SetPosition(place.Position() + place.Forward() * forward + place.Up() * up);
        return;
    }
    float step = forward == 0 ? 0 : place.Forward().x * forward;
    if (me.mechanimanimState) {
        me.animTime = me.mechanimanimState->secondsPlayed;
        float away = me.IsUserRobot() ? -1 : 1;
        if (me.animTime != 0 && me.animTime <= dashBackTime) dashBackValue.x = away * Time::Delta() * dashBackRate;
    }
    if (IsDash(me.state)) step *= m_fDashSpeedMultiplier;
    bool isLeaptFrom =
        Other() && Other()->state == CharacterState::DashBackward && me.IsInOffense() && !me.blows.isHeldBack;
    hasOpponentLeaptBack |= isLeaptFrom && !CollisionController::CanGuardStop(me.state);
    if (Other()) step += place.Forward().x * StepIn();
    step += std::exchange(dashBackValue, glm::vec3(0)).x;
    if (step == 0) return;

    bool isGoingBack = IsGoingBack(me.state) || me.IsInBlockReaction();
    if (IsBlockedByOpponent(step)) return;
    PushAttacker(step);
    if (IsBlockedByRing(step, isGoingBack ? 0.5f : std::abs(step))) {
        if (!me.IsUserRobot()) isRobotCollidingRing = true;
        if (me.observer) me.observer->Collided();
        return;
    }
    Move(step);
}

// A robot that moves while it guards pushes its attacker as far the other way. If the opponent's robot is hit at the
// wall, the player's robot is thrown back twice as far.
void Footing::PushAttacker(float& step) {
    AnimationController* other = Other().Get();
    if (!other) return;
    if ((me.IsInBlock() || me.IsInBlockReaction()) && other->IsInOffense()) other->footing.dashBackValue.x = -step;
    if (me.IsInOffense() && other->IsInReaction() && other->footing.isRobotCollidingRing && step < 0) step *= 2;
}

void Footing::Move(float step) {
    glm::vec3 now = me.transform().Position(), next = now + glm::vec3(step, 0, 0);
    if (Other()) {
        glm::vec3 there = Other()->transform().Position();
        float distance = glm::distance(next, there);
        bool isParting = distance > glm::distance(now, there);
        if (distance <= MinDistance() && !isParting) return;
        if (distance >= MAX_DISTANCE_BETWEEN_ROBOTS && IsGoingBack(me.state)) return;
    }
    me.transform().SetPosition(next);
}

// How near the robot may come to the opponent. An attack leaves some space, but comes near enough to hit.
float Footing::MinDistance() const {
    float bodies = capsuleRadius + Other()->footing.capsuleRadius;
    if (!me.IsInOffense()) return bodies;
    const MoveData* move = me.robotCategory ? me.robotCategory->GetMove(me.state) : nullptr;
    if (hasOpponentLeaptBack && move) return move->hit.distance + LeapMargin;
    float room = me.Info(me.state)->hitDist;
    // Metres; a step that would bring the robot too near is left out, so it may stop so much earlier.
    constexpr float stepBefore = 0.1f;
    return move ? std::max(bodies, std::min(bodies + room, move->hit.distance - stepBefore)) : bodies + room;
}

bool Footing::IsBlockedByOpponent(float step) const {
    const AnimationController* other = Other().Get();
    if (!other || !other->footing.isColliderEnabled || !isColliderEnabled) return false;
    float gap = other->transform().Position().x - me.transform().Position().x;
    float reach = capsuleRadius + other->footing.capsuleRadius;
    bool isTowards = gap * step > 0, isInside = std::abs(gap) < reach;
    return isTowards && !isInside && std::abs(gap) - std::abs(step) < reach;
}

bool Footing::IsBlockedByRing(float step, float reach) const {
    float there = std::abs(me.transform().Position().x + std::copysign(reach, step)) + defaultCapsuleRadius;
    return me.transform().Position().x * step > 0 && there > RingHalfLength;
}

float Footing::JabReach() const {
    const MoveData* jab = me.robotCategory ? me.robotCategory->GetMove(CharacterState::LeftPunch) : nullptr;
    return jab ? jab->hit.range + NormalStepIn : 0;
}

// Places both robots so close that their jabs reach.
void Footing::ResetPosition() {
    float apart = Other() ? std::min(JabReach(), Other()->footing.JabReach()) : 0;
    for (AnimationController* fighter : {&me, Other().Get()}) {
        if (!fighter || !fighter->InitialTransform) continue;
        glm::vec3 place = fighter->InitialTransform->transform.Position();
        if (apart > 0) place.x = std::copysign(apart / 2, place.x);
        place.y = fighter->transform().Position().y;
        fighter->transform().SetPosition(place);
        fighter->transform().SetRotation(fighter->InitialTransform->transform.Rotation());
    }
    ResetCamera();
}
void Footing::ResetCamera() {
    if (!me.m_objGameCamera) return;
    me.m_objGameCamera->Init();
    me.m_objGameCamera->Snap();
}

// Places only the performer of a special move; the caller places the victim.
void Footing::PlaceAtMark(CharacterState value) {
    const AnimationInfo* info = me.Info(value);
    float x = info ? info->spawnPositionX : 0;
    me.transform().SetPosition({me.IsUserRobot() ? x : -x, me.myPos.y, me.myPos.z});
    me.transform().SetRotation(me.myRot);
    DisableRobotColliders();
}
float Footing::RoomFor(CharacterState value) const {
    float bodies = defaultCapsuleRadius + Other()->footing.defaultCapsuleRadius;
    return std::max(me.Info(value) ? me.Info(value)->hitDist : 0, bodies + 0.15f);
}

void Footing::TakeBody(float radius) {
    defaultCapsuleRadius = capsuleRadius = radius;
    MAX_DISTANCE_BETWEEN_ROBOTS = MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL;
}
void Footing::SetDefaultCapsuleRadius() {
    capsuleRadius = defaultCapsuleRadius;
    isColliderEnabled = true;
}
void Footing::DisableBothRobotColliders() {
    DisableRobotColliders();
    if (Other()) Other()->footing.DisableRobotColliders();
}
