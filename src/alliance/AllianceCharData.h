#pragma once
#include <string>
#include <string_view>

#include "core/CharacterTypes.h"
#include "engine/base/Fields.h"

// One robot of an alliance's squad.
struct AllianceCharData {
    eCharacterNames CharId = eCharacterNames::None;
    int UpgradeLevel = 0, CombatRating = 0;
    FIELDS(CharId, UpgradeLevel, CombatRating)

    std::string Pack() const;
    void Load(std::string_view text);
    void Reset() { *this = {}; }
};
