#pragma once
#include <glm/vec3.hpp>

#include "fight/fighter/FighterPart.h"
#include "fight/fighter/RobotCategory.h"

// Where a fighter stands on the x axis, how far away the opponent is, and what blocks the way.
class Footing : public FighterPart {
public:
    static constexpr float MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL = 7;

    using FighterPart::FighterPart;

    float OpponentDistance() const { return dist_between; }
    bool IsCloseRange() const { return CurrentRange() == Range::Is::Close; }
    bool IsMediumRange() const { return CurrentRange() == Range::Is::Medium; }
    bool IsFarRange() const { return CurrentRange() == Range::Is::Far; }
    bool IsOutOfRange() const { return CurrentRange() == Range::Is::Out; }
    bool AttackWillHit() const;  // the robot's attack began near enough to the opponent
    bool CanPerformSpecial(CharacterState special) const;
    bool IsOpponentInRange(CharacterState attack) const;
    bool WillReach() const;  // the robot's attack will reach the opponent, if the opponent doesn't move away
    bool IsOpponentSufficientlyAligned();
    void Measure() { dist_between = MeasureDistance(); }

    void FaceOpponent();
    void EnterState(CharacterState value);
    void EnterClip(float length, float pushedBack);
    void MovementUsingRootMotionStateMachine(float forward, float up);
    void ResetPosition();                       // moves both robots and the camera back to the middle of the ring
    void PlaceAtMark(CharacterState value);     // puts the robot where the clip of this state needs it
    float RoomFor(CharacterState value) const;  // distance between the performer of a special move and the victim
    void ResetCamera();

    void TakeBody(float radius);
    void SetDefaultCapsuleRadius();
    void ReduceCapsuleRadius() { capsuleRadius = defaultCapsuleRadius * 0.35f; }
    void DisableRobotColliders() { isColliderEnabled = false; }
    void DisableBothRobotColliders();

    float dist_between = 0;
    bool isRobotCollidingRing = false;  // only for the opponent's robot: its back is at the wall
    float capsuleRadius = 0.5f, defaultCapsuleRadius = 0.5f;
    float m_fDashSpeedMultiplier = 1.6f;
    glm::vec3 dashBackValue{0, 0, 0};  // how far the robot is pushed in its next step, by a hit or at a guard
    float dashBackRate = 0;
    bool hasOpponentLeaptBack = false;  // the opponent has leapt back from this robot's guard breaker

private:
    Range::Is CurrentRange() const;
    float MeasureDistance() const;
    bool MustFaceOpponent() const;
    void FaceOpponentAtOnce();
    bool IsBlockedByOpponent(float step) const;
    bool IsBlockedByRing(float step, float reach) const;
    void PushAttacker(float& step);
    void Move(float step);
    float MinDistance() const;
    float MissingDistance(float played) const;
    float AllowedStepIn() const;
    float JabReach() const;
    float StepIn();

    float MAX_DISTANCE_BETWEEN_ROBOTS = MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL;
    float dist_before_state_change = 0, angle_between = 0, dashBackTime = 0;
    float stepInLeft = 0;  // metres that the robot may still step forward for its attack
    bool isColliderEnabled = true;
};
