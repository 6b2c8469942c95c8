#pragma once
#include <algorithm>

#include "core/AbilityTypes.h"
#include "engine/base/Color.h"

struct CharacterSynergyFactors;

// What the game knows of each kind of ability: one row a kind, in AbilityKinds.cpp. What it does in a fight asks
// for it by name (Contender::GetAbilityByCategory).
struct AbilityKind {
    enum Trait {
        Buff = 1,
        Debuff = 2,
        OnOther = 4,  // it concerns the other side
        Held = 8,     // it outlasts a special move
        Rate = 16,    // so much a second
        Leaves = 32   // its number is what it leaves to the other side: the stronger, the less
    };
    struct Look {
        Color frame, fill;
    };
    using Boost = float CharacterSynergyFactors::*;

    eAbilityCategoryType category;
    const char* icon;  // behind "Ability"
    const Look& look;
    int traits;
    Boost strength = nullptr;                // the team's factor on all its numbers
    Boost chance = nullptr, also = nullptr;  // and those on the chance that the player reads

    static const AbilityKind& Of(eAbilityCategoryType category);  // an unknown one is as NONE
    static Boost BoostOf(eAbilityTriggerType trigger);            // the team's factor on all that it sets off, or none
    bool Is(Trait trait) const { return (traits & trait) != 0; }
    float Strengthen(float number, float factor) const {
        return Is(Leaves) ? std::max(0.0f, 1 - (1 - number) * factor) : number * factor;
    }
};
