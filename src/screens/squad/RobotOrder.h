#pragma once
#include "screens/items/FilterTypes.h"

class CharacterDetails;

// Lists of robots, as the player wants to see them.
struct RobotOrder {
    static bool Passes(const FilterChoices& filters, const CharacterDetails& robot);
    // Whether `a` stands before `b`; among equals the strongest comes first.
    static bool IsBefore(const FilterSorts& sorts, const CharacterDetails& a, const CharacterDetails& b);
};
