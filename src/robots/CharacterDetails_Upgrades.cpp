#include "robots/CharacterDetails.h"

bool CharacterDetails::IsMaxedOut() const { return m_currentRank >= MaxRank() && !HasLevelsLeft(); }

bool CharacterDetails::HasLevelsLeft() const { return CurrentRank() && m_currentLevel < CurrentRank()->MaxLevel(); }

bool CharacterDetails::IsRankUpAvailable() const { return !HasLevelsLeft() && m_currentRank < MaxRank(); }

void CharacterDetails::BeginRank() {
    ++m_currentRank;
    m_currentLevel = m_currentXp = 0;
    InitCharacterDetails(isOwned_);
}

void CharacterDetails::AddExperience(int xp) {
    if (!HasLevelsLeft()) return;
    const CharacterRank::Progress reached = CurrentRank()->Advance({m_currentLevel, m_currentXp}, xp);
    m_currentLevel = reached.level, m_currentXp = reached.xp;
    InitCharacterDetails(isOwned_);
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
