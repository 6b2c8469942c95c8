#pragma once

class CharacterDetails;

// A giant has more health or deals more damage than its rating says. This is the rating and the health of a normal
// robot that is equally hard to beat. For a robot that is no giant, they are the given ones.
struct GiantMatch {
    GiantMatch(const CharacterDetails& robot, float givenRating, float givenHealth);

    float rating, health;
};
