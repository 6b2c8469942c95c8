#include "characters/SquadInfo.h"

std::string CharacterKey(eCharacterNames name, eRarity rarity) {
    return std::string(NameOf(name)) + std::string(NameOf(rarity));
}

std::string SquadInfo::Text() const { return fmt::format("({}, {})", NameOf(ID), NameOf(Rarity)); }
