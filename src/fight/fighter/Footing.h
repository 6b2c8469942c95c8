#pragma once
#include <glm/vec3.hpp>

#include "fight/fighter/FighterPart.h"
#include "fight/fighter/RobotCategory.h"

enum class CharacterState : int;

// Where a fighter stands on the floor's line, how far it is from the other one, and what stops it.
class Footing : public FighterPart {
public:
    static constexpr float MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL = 7;

    using FighterPart::FighterPart;

    // --- distance
    float OpponentDistance() const { return dist_between; }
    bool IsCloseRange() const { return CurrentRange() == Range::Is::Close; }
    bool IsMediumRange() const { return CurrentRange() == Range::Is::Medium; }
    bool IsFarRange() const { return CurrentRange() == Range::Is::Far; }
    bool IsOutOfRange() const { return CurrentRange() == Range::Is::Out; }
    bool AttackWillHit() const;  // its attack began near enough
    bool CanPerformSpecial(CharacterState special) const;
    bool IsOpponentInRange(CharacterState attack) const;
    bool WillReach() const;  // its attack, unless he goes away
    bool IsOpponentSufficientlyAligned();
    void Measure() { dist_between = MeasureDistance(); }

    // --- its place
    void FaceOpponent();
    void EnterState(CharacterState value);  // turns to the opponent, and remembers how far he was
    void EnterClip(float length, float pushedBack);
    void MovementUsingRootMotionStateMachine(float forward, float up);
    void ResetPosition();                       // both robots to the middle of the ring, and the camera
    void PlaceAtMark(CharacterState value);     // where the clip wants it
    float RoomFor(CharacterState value) const;  // between the performer and his victim
    void ResetCamera();

    // --- bodies, which stop each other
    void TakeBody(float radius);
    void SetDefaultCapsuleRadius();
    void ReduceCapsuleRadius() { capsuleRadius = defaultCapsuleRadius * 0.35f; }
    void DisableRobotColliders() { isColliderEnabled = false; }
    void DisableBothRobotColliders();

    float dist_between = 0;
    bool isRobotCollidingRing = false;                        // the opponent's robot has its back to the wall
    float capsuleRadius = 0.5f, defaultCapsuleRadius = 0.5f;  // they meet on a line: no height counts
    float m_fDashSpeedMultiplier = 1.6f;
    glm::vec3 dashBackValue{0, 0, 0};  // pushed back by so much in the next step
    float dashBackRate = 0;
    bool isLeftBehind = false;  // the other one has leapt back from it

private:
    Range::Is CurrentRange() const;
    float MeasureDistance() const;
    bool MustFaceOpponent() const;
    void FaceOpponentAtOnce();
    bool IsBlockedByOpponent(float step) const;
    bool IsBlockedByRing(float step, float reach) const;
    void PushAttacker(float& step);
    void Move(float step);
    float Nearest() const;  // to the other one
    float Missing(float played) const;
    float MayStepIn() const;
    float JabReach() const;
    float StepIn();

    float MAX_DISTANCE_BETWEEN_ROBOTS = MAX_DISTANCE_BETWEEN_ROBOTS_NORMAL;
    float dist_before_state_change = 0, angle_between = 0, dashBackTime = 0;
    float stepsIn = 0;  // so far it still goes for its attack
    bool isColliderEnabled = true;
};
