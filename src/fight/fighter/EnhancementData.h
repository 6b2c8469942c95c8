#pragma once
#include "core/ProgressionTypes.h"
#include "engine/base/Fields.h"

enum class eAbilityCategoryType : int;

// A change to the abilities or stats of the robots on one side, or on both. It comes from a map node or a boost.
class EnhancementData {
public:
    eEnhancementType enhancementType = eEnhancementType::NONE;
    float value = 0;
    eEnhancementPlayer playerType = eEnhancementPlayer::BOTH;
    FIELDS(enhancementType, value, playerType)

    bool IsValid() const { return enhancementType != eEnhancementType::NONE; }
    bool operator==(const EnhancementData&) const = default;
    // Factors for an ability of this kind. 1 if the enhancement doesn't apply to it.
    float GetAbilityDuration(eAbilityCategoryType category) const;
    float GetAbilityProbability(eAbilityCategoryType category) const;
    float GetAbilityParam(eAbilityCategoryType category) const;
};
