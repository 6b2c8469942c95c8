#pragma once
#include <string>
#include <vector>

namespace QVA {

// How a pin in a ring fight has ended, as seen by who has pinned.
struct PinStatus {
    std::string prefix;  // "P" for the player's robot, "O" for his opponent's
    int playerIdx = 0;   // in its team
    bool success = false;
    float healthAmount = 0;   // that it had itself
    bool isForcePin = false;  // the other one had no health left

    std::string Format() const;  // "P1T:Success|812.5"
};

extern std::vector<PinStatus> listOfPinStatus;  // since the program's start

}  // namespace QVA
