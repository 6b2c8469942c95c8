#pragma once
#include <vector>

#include "economy/ItemCategory.h"
#include "economy/ItemTypes.h"
#include "economy/Stock.h"

// Kits heal robots between fights or bring defeated ones back.
class HealReviveKit : public StockItem {
public:
    HealReviveKit() : StockItem(eItemCategory::HEAL_REVIVE_KIT) {}
    eHealKitType m_eHealReviveKitType = eHealKitType::NONE;
    eHealKitValueType m_HealReviveKitValueType = eHealKitValueType::HEALTH_PERCENTAGE;
    int m_HealValue = 0;
    int m_HealReviveKitMaxLimit = 0;  // the most that the player can hold
    FIELDS_SOME_OF(StockItem, m_eHealReviveKitType, m_HealReviveKitValueType, m_HealValue, m_HealReviveKitMaxLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};

class HealthReviveKitCollection {
public:
    static std::vector<eHealKitType> GetAllHealReviveKitTypes();  // reviving ones first
    static bool GetHealKitRevive(eHealKitType type);
    static bool GetHealKitTeam(eHealKitType type);
};

// The same for alliance play.
class AllianceHealReviveKit : public StockItem {
public:
    AllianceHealReviveKit() : StockItem(eItemCategory::ALLIANCE_HEAL_REVIVE_KIT) {}
    eAllianceHealKitType m_eAllianceHealReviveKitType = eAllianceHealKitType::NONE;
    eAllianceHealKitValueType m_AllianceHealReviveKitValueType = eAllianceHealKitValueType::ALLIANCE_HEALTH_PERCENTAGE;
    int m_HealValue = 0;
    int m_AllianceHealReviveKitMaxLimit = 0;
    FIELDS_SOME_OF(StockItem, m_eAllianceHealReviveKitType, m_AllianceHealReviveKitValueType, m_HealValue,
                   m_AllianceHealReviveKitMaxLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};

class AllianceHealthReviveKitCollection {
public:
    static bool GetAllianceHealKitRevive(eAllianceHealKitType type);
    static int GetAllianceHealKitTier(eAllianceHealKitType type);
};
