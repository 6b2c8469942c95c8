#pragma once
#include "fight/ring/RingTypes.h"

class AnimationController;
class ControlsScript;
class RingLesson;
struct Card;
struct RingKind;

// The match as a robot in it knows it.
class RingHost {
public:
    virtual ~RingHost() = default;
    virtual const RingKind& Kind() const = 0;
    // Whether a press is meant for a hold or a game, and not for the robot's next move.
    virtual bool Takes(ControlsScript& robot, eButton button) = 0;
    virtual void Hold(ControlsScript& holder, const Card& card) = 0;  // its grip has landed
    virtual void ChangeRobot(ControlsScript& robot) = 0;              // for a team mate, when its hands ask for one
    virtual bool HasMate(const ControlsScript& robot) const = 0;
    virtual AnimationController* Partner(const ControlsScript& robot) const = 0;  // who would come in; null for none
    virtual void Beat(ControlsScript& loser) = 0;     // a team mate comes in; without one the match is decided
    virtual void Decide(ControlsScript& winner) = 0;  // the whole match
    virtual void ResetLadder() = 0;
    virtual float ParryTime(bool ofCharge) const = 0;  // a guard is a parry when it is raised so short before the blow
    virtual float Heat() const = 0;                    // a factor of damage, which ends a fight that lasts too long
    virtual bool IsAmongFirst() const = 0;             // one of the player's first ring fights
    virtual const RingLesson& Lesson() const = 0;      // of this moment
};
