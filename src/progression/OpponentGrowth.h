#pragma once
#include <algorithm>
#include <cmath>

// Opponents grow with each time that the player has finished their difficulty. The rules of live events and those of
// alliances have the same names.
template <class Rules>
float GrownShare(const Rules& rules, int completions) {
    float from = float(rules.CompletionStatMin), to = float(rules.CompletionStatMax);
    return from == to ? 0 : std::clamp((float(completions) - from) / (to - from), 0.0f, 1.0f);
}

template <class Rules>
float OpponentGrowth(const Rules& rules, int difficulty, int completions) {  // the factor on their strength
    float grown = GrownShare(rules, completions);
    switch (difficulty) {
        case 0:
            return std::lerp(rules.EasyStatMin, rules.EasyStatMax, grown);
        case 1:
            return std::lerp(rules.MediumStatMin, rules.MediumStatMax, grown);
        case 2:
            return std::lerp(rules.HardStatMin, rules.HardStatMax, grown);
        default:
            return std::lerp(rules.InsaneStatMin, rules.InsaneStatMax, grown);
    }
}

template <class Rules>
int DisplayedGrowth(const Rules& rules, int completions) {  // in percent, for the player
    return int(std::lerp(rules.DiffDisplayMin, rules.DiffDisplayMax, GrownShare(rules, completions)));
}
