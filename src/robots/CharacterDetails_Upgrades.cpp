#include "core/SaveChanges.h"
#include "player/GameParts.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "robots/CharacterDetails.h"
#include "types/ItemCategory.h"

// Levels, ranks, and what they cost.

namespace {

Thing MaterialOf(const CharacterRankUp& need, eCharacterColors robotClass) {
    return {eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, need.MaterialFor(robotClass)};
}

bool IsOwned(const CharacterRankUp& need, eCharacterColors robotClass) {
    const PlayerData* player = PlayerData::Instance;
    return player && player->m_PlayerInventory->Count(MaterialOf(need, robotClass)) >= need.m_quantity;
}

}  // namespace

bool CharacterDetails::IsMaxedOut() const { return m_currentRank >= MaxRank() && !HasLevelsLeft(); }

bool CharacterDetails::HasLevelsLeft() const { return CurrentRank() && CurrentRank()->IsLevelUpAvailable(*this); }

bool CharacterDetails::IsRankUpAvailable(bool materials) const {
    return !HasLevelsLeft() && m_currentRank < MaxRank() && (!materials || IsRankUpConditionSatisfied());
}

bool CharacterDetails::IsRankUpConditionSatisfied() const {
    return CurrentRank() && std::ranges::all_of(CurrentRank()->m_rankUpReq,
                                                [this](auto& need) { return IsOwned(need, m_characterColors); });
}

bool CharacterDetails::CheckCharacterRankUp() const { return IsRankUpAvailable(true); }

bool CharacterDetails::CheckAndUpgradeCharacterRank() {
    if (!CheckCharacterRankUp()) return false;
    for (const CharacterRankUp& need : CurrentRank()->m_rankUpReq)
        PlayerData::Instance->m_PlayerInventory->Use(MaterialOf(need, m_characterColors), need.m_quantity);
    ++m_currentRank;
    m_currentLevel = m_currentXp = 0;
    InitCharacterDetails(isOwned_);

    PlayerData::Instance->SetTopCharacter();
    SaveChanges::ProfileChanged();
    GameParts::Quests().m_OnRankUp(m_eNames, m_characterRarity, m_characterColors, m_ShowType, m_currentRank);
    return true;
}

void CharacterDetails::UpgradeLevel(int xp) {
    if (!HasLevelsLeft()) return;
    CurrentRank()->UpgradeLevel(*this, xp);
    InitCharacterDetails(isOwned_);
    if (PlayerData* player = PlayerData::Instance) player->SetTopCharacter();
}

int CharacterDetails::GetRequiredXPToLevelFromCurrent(int level) const {
    if (!CurrentRank() || level <= m_currentLevel) return 0;
    int xp = -m_currentXp;
    for (int i = m_currentLevel; i < std::min(level, CurrentRank()->MaxLevel()); ++i)
        xp += CurrentRank()->m_characterLeveList[std::size_t(i)].m_upgradeXp;
    return std::max(xp, 0);
}

CharacterDetails::Projected CharacterDetails::At(int rank, int level, int xp) const {
    float t = LevelFactor(rank, level);
    return {.rank = rank,
            .level = level,
            .xp = xp,
            .rating = RatingAt(rank, level),
            .health = StatRange{m_MinHealth, m_MaxHealth}.At(t) * GrowthFactor(),
            .damage = StatRange{m_MinDamage, m_MaxDamage}.At(t) * GrowthFactor()};
}

CharacterDetails::Projected CharacterDetails::ProjectedUpgradeRank() const {
    return At(std::min(m_currentRank + 1, MaxRank()), 0, 0);
}

CharacterDetails::Projected CharacterDetails::ProjectedUpgradeLevel(int xp) const {
    if (!CurrentRank()) return {};
    CharacterRank::Progress reached = CurrentRank()->Advance({m_currentLevel, m_currentXp}, xp);
    return At(m_currentRank, reached.level, reached.xp);
}
