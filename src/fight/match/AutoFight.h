#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;

// Calculates the result of a fight that nobody plays.
struct AutoFight {
    using Robots = std::vector<Ptr<CharacterDetails>>;
    // The chance that the player's team wins, from 0 to 1. `difficulty`: of the opponents, 0 to 100.
    static float Chance(const Robots& players, const Robots& opponents, float difficulty);
    // Gives both teams the health that they have after the fight. Returns whether the player's team wins.
    static bool Run(const Robots& players, const Robots& opponents, float difficulty);
};
