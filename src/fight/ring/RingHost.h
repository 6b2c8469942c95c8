#pragma once
#include "fight/ring/RingTypes.h"

class AnimationController;
class ControlsScript;
class RingLesson;
struct Card;
struct RingKind;

// What a robot can ask of its match.
class RingHost {
public:
    virtual ~RingHost() = default;
    virtual const RingKind& Kind() const = 0;
    // Returns true if the button isn't for the robot's next move.
    virtual bool Takes(ControlsScript& robot, eButton button) = 0;
    virtual void Hold(ControlsScript& holder, const Card& card) = 0;
    virtual void ChangeRobot(ControlsScript& robot) = 0;  // replaces the robot by a team mate, at its own request
    virtual bool HasMate(const ControlsScript& robot) const = 0;
    // The team mate who helps in a hold: the one whom the player has called, or the healthiest. Null if there is none.
    virtual AnimationController* Partner(const ControlsScript& robot) = 0;
    virtual void Beat(ControlsScript& loser) = 0;  // brings in the next team mate; without one the match is lost
    virtual void Decide(ControlsScript& winner) = 0;
    virtual void ResetLadder() = 0;
    // Seconds before a hit at which a guard may be raised, at most, to be a parry.
    virtual float ParryTime(bool ofCharge) const = 0;
    virtual float Heat() const = 0;  // factor on most damage, which grows in a long fight
    virtual bool IsAmongFirst() const = 0;
    virtual const RingLesson& Lesson() const = 0;
};
