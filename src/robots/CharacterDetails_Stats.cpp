#include "robots/CharacterDetails.h"

#include "config/GameVariables.h"
#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "core/PlayedMode.h"

bool CharacterDetails::StatOverrideValid() const {
    return m_StatOverride > eOpponentOverride::NONE && m_StatOverride < eOpponentOverride::MAX;
}

bool CharacterDetails::HealthOverride() const {
    return m_StatOverride == eOpponentOverride::HEALTH || m_StatOverride == eOpponentOverride::HEALTH_DAMAGE;
}

bool CharacterDetails::DamageOverride() const {
    return m_StatOverride == eOpponentOverride::DAMAGE || m_StatOverride == eOpponentOverride::HEALTH_DAMAGE;
}

std::size_t CharacterDetails::HealthOf(eGameMode mode) {
    const bool isWar = mode == eGameMode::ALLIANCE_WAR || mode == eGameMode::ALLIANCE_DEFENSE;
    return mode == eGameMode::PVE_EVENT ? 1 : mode == eGameMode::ALLIANCE_EVENT ? 2 : isWar ? 3 : 0;
}

float CharacterDetails::HealthFactor() const { return HealthFactor(PlayedMode::Here()); }

void CharacterDetails::SetHealthFactor(float factor, eGameMode mode) {
    healthFactors_[HealthOf(mode)] = std::clamp(factor, 0.0f, 1.0f);
}

float CharacterDetails::CurrentHealth() const {
    return float(double(FullHealth()) * healthFactors_[HealthOf(PlayedMode::Here())]);
}

bool CharacterDetails::IsHurtElsewhere() const {
    const std::size_t here = HealthOf(PlayedMode::Here());
    const double full = FullHealth();
    for (std::size_t i = 0; i < healthFactors_.size(); ++i)
        if (i != here && full * healthFactors_[i] + 1 <= full) return true;
    return false;
}

void CharacterDetails::SetCurrentHealth(float health) {
    const double full = FullHealth();
    healthFactors_[HealthOf(PlayedMode::Here())] = full > 0 ? std::clamp(double(health) / full, 0.0, 1.0) : 0;
}

int CharacterDetails::WholeHealth(double health) {
    constexpr double Rounding = 1e-6;  // keeps a rounding error from turning 502 points of 5,600 into 503
    return std::max(0, int(std::ceil(health * (1 - Rounding))));
}
int CharacterDetails::HealthLeft(float full) const { return WholeHealth(double(full) * double(HealthFactor())); }

float CharacterDetails::LevelFactor(int rank, int level) const {
    const CharacterRank* row = RankAt(rank);
    if (!row || row->m_characterLeveList.empty()) return 0;
    return row->m_characterLeveList[std::size_t(std::clamp(level, 0, row->MaxLevel()))].m_InterpMultiplier;
}

float CharacterDetails::StatFactor(float ratingFactor) { return std::pow(ratingFactor, 0.65f); }

static float OverDriveFactor(int level) {
    return 1 + float(level) * GameVariables::Instance().CharData.OVERDRIVE_LEVEL_PERCENT / 100;
}

float CharacterDetails::GrowthFactor() const {
    return StatFactor(m_statMultiplier) * OverDriveFactor(m_OverDriveLevel);
}

float CharacterDetails::RatingAt(int rank, int level) const {
    return StatRange{m_MinCharRating, m_MaxCharRating}.At(LevelFactor(rank, level)) * m_statMultiplier *
           OverDriveFactor(m_OverDriveLevel);
}

std::pair<int, int> CharacterDetails::NearestTo(float rating) const {
    std::pair<int, int> nearest{0, 0};
    float best = -1;
    for (int rank = 0; rank <= MaxRank(); ++rank)
        for (int level = 0; level <= RankAt(rank)->MaxLevel(); ++level)
            if (float distance = std::abs(RatingAt(rank, level) - rating); best < 0 || distance < best)
                best = distance, nearest = {rank, level};
    return nearest;
}

void CharacterDetails::ComputeStats() {
    float t = LevelFactor(m_currentRank, m_currentLevel), growth = GrowthFactor();
    m_CharRating = RatingAt(m_currentRank, m_currentLevel);
    m_Health = HealthOverride() ? m_OverrideHealth : StatRange{m_MinHealth, m_MaxHealth}.At(t) * growth;
    m_Damage = DamageOverride() ? m_OverrideDamage : StatRange{m_MinDamage, m_MaxDamage}.At(t) * growth;
    m_CritPercent = std::min(m_CritPercentRange.At(t) * growth, 1.0f);
    m_CritDamage = m_CritDamageRange.At(t) * growth;
    m_BlockPrevent = std::min(m_BlockPreventRange.At(t) * growth, 1.0f);
    m_HealthRegen = m_HealthRegenRange.At(t) * growth;
    m_EnergyGain = m_EnergyGainRange.At(t) * growth;
    m_eSpecialUnlockLevel = GetSPMaxLevel();
}

RobotStats CharacterDetails::OwnStats() const {
    RobotStats stats;
    stats.rating = m_CharRating, stats.health = m_Health, stats.damage = m_Damage;
    stats.critPercent = m_CritPercent, stats.critDamage = m_CritDamage;
    stats.blockPrevent = m_BlockPrevent, stats.healthRegen = m_HealthRegen, stats.energyGain = m_EnergyGain;
    return stats;
}

void CharacterDetails::InitCharacterDetails(bool isOwned) {
    isOwned_ = isOwned;
    ComputeStats();
    m_taughtAbilities.clear();
}

void CharacterDetails::CalculateCharStatsForCurrentRankLevel() { ComputeStats(); }

void CharacterDetails::InitCharacterDetailsForRankAndLevel(int rank, int level, float multiplier, int overdriveLevel) {
    if (rank == 0 && level == 0 && overdriveLevel == 0 && multiplier > 1) {
        m_OverDriveLevel = 0;
        CalculateStatMultipliedRankAndLevel(multiplier);
        InitCharacterDetailsForExactRankAndLevel(m_currentRank, m_currentLevel, m_statMultiplier);
    } else {
        InitCharacterDetailsForExactRankAndLevel(rank, level, multiplier, overdriveLevel);
    }
}

void CharacterDetails::InitCharacterDetailsForRankAndLevel(int rank, int level, float health, float damage,
                                                           eOpponentOverride override, float multiplier) {
    m_StatOverride = override;
    m_OverrideHealth = health;
    m_OverrideDamage = damage;
    InitCharacterDetailsForRankAndLevel(rank, level, multiplier);
}

void CharacterDetails::InitCharacterDetailsForExactRankAndLevel(int rank, int level, float multiplier,
                                                                int overdriveLevel) {
    m_currentRank = std::clamp(rank, 0, std::max(MaxRank(), 0));
    m_currentLevel = std::clamp(level, 0, CurrentRank() ? std::max(CurrentRank()->MaxLevel(), 0) : 0);
    m_OverDriveLevel = overdriveLevel;
    m_statMultiplier = multiplier;
    ComputeStats();
    m_taughtAbilities.clear();
}

void CharacterDetails::InitCharacterDetailsForMaxRankAndLevel() {
    int rank = std::max(MaxRank(), 0);
    InitCharacterDetailsForExactRankAndLevel(rank, RankAt(rank) ? RankAt(rank)->MaxLevel() : 0, 1, m_OverDriveLevel);
}

// Finds the highest rank and level within the multiplied strength. The rest becomes the multiplier.
void CharacterDetails::CalculateStatMultipliedRankAndLevel(float multiplier) {
    m_statMultiplier = 1;
    m_currentRank = m_currentLevel = 0;
    float least = RatingAt(0, 0), wanted = least * multiplier;
    for (int rank = 0; rank <= MaxRank(); ++rank)
        for (int level = 0; level <= RankAt(rank)->MaxLevel(); ++level)
            if (RatingAt(rank, level) <= wanted) m_currentRank = rank, m_currentLevel = level;
    float reached = RatingAt(m_currentRank, m_currentLevel);
    m_statMultiplier = reached > 0 ? wanted / reached : multiplier;
}

eSP_LEVEL CharacterDetails::GetSPMaxLevel() const {
    switch (m_characterRarity) {
        case eRarity::NONE:
            return eSP_LEVEL::LEVEL_1;
        case eRarity::STAR_1:
        case eRarity::STAR_2:
            return eSP_LEVEL::LEVEL_2;
        default:
            return eSP_LEVEL::LEVEL_3;
    }
}
