#pragma once

class CharacterDetails;

// A giant has more health or harder blows than his rating says. So strong is the usual robot who fights as well as he
// does. Whoever is no giant has the rating and the health that are given.
struct GiantMatch {
    GiantMatch(const CharacterDetails& robot, float given, float left);  // rating, health

    float rating, health;
};
