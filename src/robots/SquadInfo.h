#pragma once
#include <string>

#include "engine/base/Fields.h"
#include "robots/OutfitIds.h"

enum class eCharacterNames : int;
enum class eRarity : int;

// Identifies a robot by name and rarity. Comparisons ignore the outfit, but not `Count`, the number of copies just won.
struct SquadInfo {
    eCharacterNames ID;
    eRarity Rarity;
    int Count = 0;
    eCharOutFitIDs Outfit;
    FIELDS(ID, Rarity, Count, Outfit)

    SquadInfo();
    SquadInfo(eCharacterNames id, eRarity rarity, eCharOutFitIDs outfit = {})
        : ID(id), Rarity(rarity), Outfit(outfit) {}
    static SquadInfo Default() { return {}; }

    bool Valid() const;
    std::string Text() const;  // "(Marshal, STAR_2)"
    bool operator==(const SquadInfo& other) const {
        return ID == other.ID && Rarity == other.Rarity && Count == other.Count;
    }
};

// The key of a robot in the roster and in the catalogue: "MarshalSTAR_2".
std::string CharacterKey(eCharacterNames name, eRarity rarity);
