#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "economy/Boosts.h"
#include "economy/ItemInventory.h"
#include "save/PlayerData.h"

// A robot's own stats, and what boosts make of them.

static constexpr std::pair<float CharacterDetails::*, float RobotStats::*> ownStats[] = {
    {&CharacterDetails::m_CharRating, &RobotStats::rating},
    {&CharacterDetails::m_Health, &RobotStats::health},
    {&CharacterDetails::m_Damage, &RobotStats::damage},
    {&CharacterDetails::m_CritPercent, &RobotStats::critPercent},
    {&CharacterDetails::m_CritDamage, &RobotStats::critDamage},
    {&CharacterDetails::m_BlockPrevent, &RobotStats::blockPrevent},
    {&CharacterDetails::m_HealthRegen, &RobotStats::healthRegen},
    {&CharacterDetails::m_EnergyGain, &RobotStats::energyGain}};

RobotStats CharacterDetails::OwnStats() const {
    RobotStats stats;
    for (auto [own, stat] : ownStats) stats.*stat = this->*own;
    return stats;
}

void CharacterDetails::ApplyBoosts() {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return;
    RobotStats stats = OwnStats();
    for (const auto& running : player->m_PlayerInventory->m_ItemsInventory->m_ActiveBoostCollection)
        if (auto boost = running.As<RobotBoost>()) boost->Raise(stats, *this);
    for (const auto& boost : AllianceBoostBase::InFights()) boost->Raise(stats, *this);
    for (auto [own, stat] : ownStats) this->*own = stats.*stat;
}
