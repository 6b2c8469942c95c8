#pragma once
#include "core/ProgressionTypes.h"
#include "engine/base/Fields.h"

enum class eAbilityCategoryType : int;

// Scales the abilities, or the stats, of one side of a node's fights.
class EnhancementData {
public:
    eEnhancementType enhancementType = eEnhancementType::NONE;
    float value = 0;  // the factor
    eEnhancementPlayer playerType = eEnhancementPlayer::BOTH;
    FIELDS(enhancementType, value, playerType)

    bool IsValid() const { return enhancementType != eEnhancementType::NONE; }
    bool operator==(const EnhancementData&) const = default;
    // Factors on an ability's duration, chance and strength; 1 where it does not apply. Only the category decides.
    float GetAbilityDuration(eAbilityCategoryType category) const;
    float GetAbilityProbability(eAbilityCategoryType category) const;
    float GetAbilityParam(eAbilityCategoryType category) const;
};
