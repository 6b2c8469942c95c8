#pragma once
#include <string>

#include "characters/CharacterTypes.h"
#include "engine/base/Fields.h"

// Names a robot: who it is and in which rarity. Its outfit is only how it looks: the same robot in another one is
// equal.
struct SquadInfo {
    eCharacterNames ID = eCharacterNames::None;
    eRarity Rarity = eRarity::NONE;
    int Count = 0;
    eCharOutFitIDs Outfit = eCharOutFitIDs::None;
    FIELDS(ID, Rarity, Count, Outfit)

    SquadInfo() = default;
    SquadInfo(eCharacterNames id, eRarity rarity, eCharOutFitIDs outfit = eCharOutFitIDs::None)
        : ID(id), Rarity(rarity), Outfit(outfit) {}
    static SquadInfo Default() { return {}; }

    bool Valid() const { return ID != eCharacterNames::None && Rarity != eRarity::NONE; }
    std::string Text() const;  // "(Marshal, STAR_2)"
    bool operator==(const SquadInfo& other) const {
        return ID == other.ID && Rarity == other.Rarity && Count == other.Count;
    }
};

// The key of a robot in the roster and in the catalogue: "MarshalSTAR_2".
std::string CharacterKey(eCharacterNames name, eRarity rarity);
