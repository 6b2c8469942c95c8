#pragma once
#include <algorithm>
#include <cmath>

// A template, because live events and alliance events have different types of rules, whose fields have the same names.
template <class Rules>
float GrownShare(const Rules& rules, int completions) {
    float from = float(rules.CompletionStatMin), to = float(rules.CompletionStatMax);
    return from == to ? 0 : std::clamp((float(completions) - from) / (to - from), 0.0f, 1.0f);
}

template <class Rules>
float OpponentGrowth(const Rules& rules, int difficulty, int completions) {  // factor on the opponents' strength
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
int DisplayedGrowth(const Rules& rules, int completions) {  // the opponents' growth in percent, as players see it
    return int(std::lerp(rules.DiffDisplayMin, rules.DiffDisplayMax, GrownShare(rules, completions)));
}
