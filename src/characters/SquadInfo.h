#pragma once
#include <string>

#include "characters/CharacterTypes.h"
#include "engine/base/Fields.h"

// Names a robot: who it is and in which rarity.
struct SquadInfo {
    eCharacterNames ID = eCharacterNames::None;
    eRarity Rarity = eRarity::NONE;
    int Count = 0;
    FIELDS(ID, Rarity, Count)

    SquadInfo() = default;
    SquadInfo(eCharacterNames id, eRarity rarity) : ID(id), Rarity(rarity) {}
    static SquadInfo Default() { return {}; }

    bool Valid() const { return ID != eCharacterNames::None && Rarity != eRarity::NONE; }
    std::string Text() const;  // "(Marshal, STAR_2)"
    bool operator==(const SquadInfo& other) const = default;
};

// The key of a robot in the roster and in the catalogue: "MarshalSTAR_2".
std::string CharacterKey(eCharacterNames name, eRarity rarity);
