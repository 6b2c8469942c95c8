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
    // Handles a button that is meant for a hold, a mini-game or a lesson. If it returns true, the press doesn't count
    // for the robot's next move.
    virtual bool Takes(ControlsScript& robot, eButton button) = 0;
    virtual void Hold(ControlsScript& holder, const Card& card) = 0;  // begins a hold, after a grab has landed
    virtual void ChangeRobot(ControlsScript& robot) = 0;  // replaces the robot by a team mate, at its own request
    virtual bool HasMate(const ControlsScript& robot) const = 0;
    // The team mate who would replace the robot. Null if there is none.
    virtual AnimationController* Partner(const ControlsScript& robot) const = 0;
    virtual void Beat(ControlsScript& loser) = 0;     // brings in the next team mate; without one the match is lost
    virtual void Decide(ControlsScript& winner) = 0;  // ends the match
    virtual void ResetLadder() = 0;
    // How many seconds before a hit a guard may be raised, at most, to be a parry.
    virtual float ParryTime(bool ofCharge) const = 0;
    virtual float Heat() const = 0;         // factor on all damage, which grows in a long fight so that it ends
    virtual bool IsAmongFirst() const = 0;  // this is one of the player's first ring fights
    virtual const RingLesson& Lesson() const = 0;
};
