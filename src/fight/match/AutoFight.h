#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;

// The fight that plays itself: the damage and the health of both teams decide it, and a little luck.
struct AutoFight {
    using Robots = std::vector<Ptr<CharacterDetails>>;
    // How likely the players win, 0 to 1. difficulty: of the computer's robots, 0 to 100.
    static float Chance(const Robots& players, const Robots& opponents, float difficulty);
    // Leaves both teams with the health that they have afterwards. True when the players win.
    static bool Run(const Robots& players, const Robots& opponents, float difficulty);
};
