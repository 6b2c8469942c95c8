#pragma once
#include "engine/base/Ptr.h"

class Contender;

// What abilities know about a robot in the ring.
class RobotInRing {
public:
    static RobotInRing* Of(int playerNum) { return Find(playerNum); }  // 1: the player's side; null outside a fight
    static inline RobotInRing* (*Find)(int playerNum) = [](int) -> RobotInRing* { return nullptr; };

    virtual const Ptr<Contender>& ContenderRef() const = 0;
    virtual float FactorHealth() const = 0;  // the share of the robot's health that is left
    virtual float Energy() const = 0;
    virtual float MostEnergy() const = 0;  // the most energy that the robot's special moves can use
    virtual int ComboCount() const = 0;
    virtual bool IsInSpecialMoveSuccess() const = 0;
    virtual void SetStunStateStunAnim(float stunTime) = 0;  // `stunTime`: in seconds; 0 means four seconds

protected:
    ~RobotInRing() = default;
};
