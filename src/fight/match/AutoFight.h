#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;

// The fight that plays itself: the damage and the health of both teams decide it, and a little luck.
struct AutoFight {
    using Robots = std::vector<Ptr<CharacterDetails>>;
    bool won = false;
    float damage = 0;  // that the winners have taken

    // How likely the players win, 0 to 1. difficulty: of the computer's robots, 0 to 100.
    static float Chance(const Robots& players, const Robots& opponents, float difficulty);
    // Leaves both teams with the health that they have afterwards.
    static AutoFight Run(const Robots& players, const Robots& opponents, float difficulty);
};
