#pragma once
#include <vector>

#include "engine/base/Random.h"

// How fights end for players of a given skill, from a table of measured fights. So a month of fights takes only
// seconds. Measure again after changing how robots fight: `month measure`.
class Odds {
public:
    struct Fight {
        float skill = 0.5f;   // of the player, from 0 to 1
        bool isRing = false;  // false: a boxing fight
        // Difficulty of the AI; strength of the player's robots compared with the opponents'.
        float difficulty = 50, strength = 1;
    };
    struct Result {
        float won = 0;      // share of fights that the player wins
        float left = 0;     // share of health that the winner has left
        float seconds = 0;  // duration of the fight
    };

    Odds();
    bool AreMeasured() const { return areMeasured_; }  // false: the table is missing or incomplete
    Result Of(const Fight& fight) const;
    Result Draw(const Fight& fight, engine::Random& chance) const;  // a single random fight, with `won` 0 or 1

    static bool Measure(int fights, int jobs);  // writes the table, from this many fights for each row

private:
    std::vector<Result> rows_;
    bool areMeasured_ = false;
};
