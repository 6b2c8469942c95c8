#pragma once
#include <string>
#include <vector>

#include "characters/CharacterTypes.h"
#include "engine/base/Fields.h"

namespace engine {
class Json;
}

// The robots that an event features, and what bringing one is worth. The two lists are read as pairs.
struct CharacterBonus {
    int BonusPoint = 0;
    std::vector<eCharacterNames> eCharacterLst;
    std::vector<eRarity> eRarityLst;
    FIELDS(BonusPoint, eCharacterLst, eRarityLst)

    CharacterBonus() = default;
    explicit CharacterBonus(const engine::Json& json);  // "bonusPoint" and "headLiners" with "char" and "rarity"
};
