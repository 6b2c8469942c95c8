#pragma once
#include <string>
#include <vector>

namespace QVA {

// The result of a pin in a ring fight, from the side of the robot that pins.
struct PinStatus {
    std::string prefix;  // "P" for the player's robot, "O" for the opponent's
    int playerIdx = 0;   // the robot's position in the team, from 0
    bool success = false;
    float healthAmount = 0;   // the health of the robot that pins
    bool isForcePin = false;  // the pinned robot had no health left

    // "P1T:Success|812.5": the player's first robot has pinned an opponent without health, and has 812.5 health itself.
    std::string Format() const;
};

extern std::vector<PinStatus> listOfPinStatus;  // since the start of the program

}  // namespace QVA
