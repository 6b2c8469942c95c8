#pragma once

class CharacterDetails;

// A giant has more health or deals more damage than its rating says. `rating` and `health` are those of a normal robot
// that is equally hard to beat.
struct GiantMatch {
    GiantMatch(const CharacterDetails& robot, float givenRating, float givenHealth);

    float rating, health;
};
