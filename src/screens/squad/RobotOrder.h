#pragma once
#include "screens/items/FilterTypes.h"

class CharacterDetails;

struct RobotOrder {
    static bool Passes(const FilterChoices& filters, const CharacterDetails& robot);
    // Whether `a` comes before `b`. Of equal robots the stronger one comes first.
    static bool IsBefore(const FilterSorts& sorts, const CharacterDetails& a, const CharacterDetails& b);
};
