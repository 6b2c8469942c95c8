#pragma once
#include <string>
#include <vector>

namespace QVA {

// The result of a pin in a ring fight, from the side of the robot that pins.
struct PinStatus {
    std::string prefix;  // "P" for the player's robot, "O" for the opponent's
    int playerIdx = 0;   // its place in the team
    bool success = false;
    float healthAmount = 0;   // its own health
    bool isForcePin = false;  // the pinned robot had no health left

    std::string Format() const;  // "P1T:Success|812.5"
};

extern std::vector<PinStatus> listOfPinStatus;  // since the start of the program

}  // namespace QVA
