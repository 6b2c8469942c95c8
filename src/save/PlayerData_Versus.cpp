#include "characters/COwnedCharacter.h"
#include "characters/CharMasterCollection.h"
#include "characters/TeamSystem.h"
#include "config/GameVariables.h"
#include "progression/events/EventData.h"
#include "save/PlayerData.h"

// What versus fights ask of the player's robots and of his opponents.

void PlayerData::SetPvpCooldowns() {
    Team* team = CurrentTeam();
    if (!team) return;
    for (const CharacterSlot& slot : team->m_characterSlots)
        if (auto owned = slot.IsUnlocked() ? GetOwnedCharacter(slot.Key().ID, slot.Key().Rarity) : nullptr)
            owned->StartPVPCoolDown();
}

void PlayerData::UpdatePvPCooldowns() {
    for (const auto& [key, owned] : m_ownedCharacters) owned->UpdatePVPCoolDown();
}

PVP_TAG_MULTIPLIERS PlayerData::GetMutiplierforTag(int winStreak, const Ptr<EventData>& event, int isDeathSquad) const {
    PVP_TAG_MULTIPLIERS row;
    row.Winsteak = winStreak;
    if (!event) return row;
    const GameVariables& rules = GameVariables::Instance();
    const PVP_TAG_CONFIG& config = event->IsSponsored()           ? rules.m_PVP_Tag_Config_Brisko
                                   : event->m_TagPlayerCount == 3 ? rules.m_PvP_Tag_Config_3v3
                                                                  : rules.m_PvP_Tag_Config;
    if (isDeathSquad == 1) return config.DeathSquadMultiplierTable.empty() ? row : config.DeathSquadMultiplierTable[0];
    for (const PVP_TAG_MULTIPLIERS& candidate : config.TagMultiplerTable)
        if (candidate.Winsteak <= winStreak) row = candidate;
    return row;
}

eRarity PlayerData::GetDeathSquadRarityForEvent(std::vector<eRarity> list, eRarity, bool isMaleTeam) {
    std::ranges::sort(list, std::greater());
    eRarity rarity = eRarity::STAR_4;
    if (!list.empty()) rarity = list[0] == eRarity::HERO && list.size() > 1 ? list[1] : list[0];
    return std::min(rarity, CharMasterCollection::Instance().GetMaxRarityForWhichCharEnabled(isMaleTeam));
}
