#pragma once
#include <algorithm>

#include "core/AbilityTypes.h"
#include "engine/base/Color.h"

struct CharacterSynergyFactors;

struct AbilityKind {
    enum Trait {
        Buff = 1,
        Debuff = 2,
        OnOther = 4,  // acts on the opponent
        Held = 8,     // if its time is up during a special move of the player, it stays active until the move has ended
        Rate = 16,    // gives or takes something over time
        Leaves = 32   // the ability's number is what remains of the opponent's value, so a smaller number is stronger
    };
    struct Look {
        Color frame, fill;
    };
    using Boost = float CharacterSynergyFactors::*;

    eAbilityCategoryType category;
    const char* icon;  // name of the ability's picture, without "Ability" at the start
    const Look& look;
    int traits;
    Boost strength = nullptr;                // the team's factor on all numbers of the ability, or null
    Boost chance = nullptr, also = nullptr;  // the team's factors on the chance in the ability's text

    static const AbilityKind& Of(eAbilityCategoryType category);  // the entry of NONE for an unknown category
    static Boost BoostOf(eAbilityTriggerType trigger);  // the team's factor on abilities with this trigger, or null
    bool Is(Trait trait) const { return (traits & trait) != 0; }
    float Strengthen(float number, float factor) const {
        return Is(Leaves) ? std::max(0.0f, 1 - (1 - number) * factor) : number * factor;
    }
};
