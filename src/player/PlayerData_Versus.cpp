#include <algorithm>

#include "config/GameVariables.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "robots/CharMasterCollection.h"

void PlayerData::SetPvpCooldowns() {
    Team* team = CurrentTeam();
    if (!team) return;
    for (const CharacterSlot& slot : team->m_characterSlots)
        if (auto owned = slot.IsUnlocked() ? GetOwnedCharacter(slot.Key().ID, slot.Key().Rarity) : nullptr)
            owned->StartPVPCoolDown();
}

void PlayerData::UpdatePvPCooldowns() {
    auto rests = [](auto& robot) { return robot.second->m_PVPCoolDownTimer.TimeInSeconds() != QVAsyncTimer::NotSet; };
    auto before = std::ranges::count_if(m_ownedCharacters, rests);
    for (const auto& [key, owned] : m_ownedCharacters) owned->UpdatePVPCoolDown();
    if (std::ranges::count_if(m_ownedCharacters, rests) < before) EconomyEvents::OnRested();
}

eRarity PlayerData::GetDeathSquadRarityForEvent(std::vector<eRarity> list, bool isMaleTeam) {
    std::ranges::sort(list, std::greater());
    eRarity rarity = eRarity::STAR_4;
    if (!list.empty()) rarity = list[0] == eRarity::HERO && list.size() > 1 ? list[1] : list[0];
    return std::min(rarity, CharMasterCollection::Instance().GetMaxRarityForWhichCharEnabled(isMaleTeam));
}
