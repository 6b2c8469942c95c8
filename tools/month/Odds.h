#pragma once
#include <vector>

#include "engine/base/Random.h"

// How fights end for people of some skill: a table of what was measured in real ones, so that a month of fights takes
// seconds. After changes to how robots fight it is measured again: `month measure`.
class Odds {
public:
    struct Fight {
        float skill = 0.5f;                   // of the player's hands
        bool isRing = false;                  // not boxing
        float difficulty = 50, strength = 1;  // of the computer's opponent; of the player's robots in terms of theirs
    };
    struct Result {
        float won = 0;      // how many of all
        float left = 0;     // of the winners' health
        float seconds = 0;  // of fighting
    };

    Odds();  // reads the table
    Result Of(const Fight& fight) const;
    Result Draw(const Fight& fight, engine::Random& chance) const;  // `won` is 0 or 1

    static bool Measure(int fights, int jobs);  // so many for each row

private:
    std::vector<Result> rows_;
};
