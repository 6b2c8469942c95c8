#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "economy/Boosts.h"
#include "economy/ItemInventory.h"
#include "save/PlayerData.h"

// The player's boosts on his robots' stats.

void CharacterDetails::ApplyBoosts() {
    const PlayerData* player = PlayerData::Instance;
    if (!player) return;
    const ItemInventory& items = *player->m_PlayerInventory->m_ItemsInventory;
    if (auto boost = items.GetActiveHP_Boost()) m_Health = boost->GetBoostedHP(m_Health, *this);
    if (auto boost = items.GetActiveATK_Boost()) m_Damage = boost->GetBoostedDamage(m_Damage, *this);
    if (auto boost = items.GetActiveSuperBoost()) {
        m_Health = boost->GetBoostedHP(m_Health, *this);
        m_Damage = boost->GetBoostedDamage(m_Damage, *this);
    }
    for (auto& boost : AllianceBoostBase::InFights()) {
        if (auto* health = dynamic_cast<Alliance_HP_Boost*>(boost.Get()))
            m_Health = health->GetBoostedHP(m_Health, *this);
        if (auto* attack = dynamic_cast<Alliance_ATK_Boost*>(boost.Get()))
            m_Damage = attack->GetBoostedDamage(m_Damage, *this);
        if (auto* both = dynamic_cast<AllianceSuperBoost*>(boost.Get())) {
            m_Health = both->GetBoostedHP(m_Health, *this);
            m_Damage = both->GetBoostedDamage(m_Damage, *this);
        }
    }
}

void CharacterDetails::ApplyBoostsOnStat_RoundBased(const Ptr<BoostBase>& boost) {
    if (!boost || boost->m_eBoostType != eBoostType::ATK_BOOST) return;
    ATK_Boost attack(*boost);
    m_Damage = attack.GetBoostedDamage(m_Damage, *this);
    m_DamageClassBonus = attack.GetBoostedDamage(m_DamageClassBonus, *this);
}

void CharacterDetails::RemoveBoostsOnStat_RoundBased() { ComputeStats(); }
