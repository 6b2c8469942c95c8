#include "robots/SquadInfo.h"

#include "core/CharacterTypes.h"

std::string CharacterKey(eCharacterNames name, eRarity rarity) {
    return std::string(NameOf(name)) + std::string(NameOf(rarity));
}

SquadInfo::SquadInfo() : SquadInfo(eCharacterNames::None, eRarity::NONE) {}

bool SquadInfo::Valid() const { return ID != eCharacterNames::None && Rarity != eRarity::NONE; }

std::string SquadInfo::Text() const { return fmt::format("({}, {})", NameOf(ID), NameOf(Rarity)); }
