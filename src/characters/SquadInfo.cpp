#include "characters/SquadInfo.h"

#include "progression/OpponentData.h"

std::string CharacterKey(eCharacterNames name, eRarity rarity) {
    return std::string(NameOf(name)) + std::string(NameOf(rarity));
}

SquadInfo::SquadInfo(const Ptr<OpponentData>& opponent) {
    if (opponent) ID = opponent->m_eName, Rarity = opponent->m_eRarityType;
}

std::string SquadInfo::Text() const { return fmt::format("({}, {})", NameOf(ID), NameOf(Rarity)); }
