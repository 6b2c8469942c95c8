#pragma once
#include <vector>

#include "core/CharacterTypes.h"
#include "core/ItemTypes.h"
#include "player/items/StockItem.h"

enum class eDifficulty : int;

class HealReviveKit : public StockItem {
public:
    eHealKitType m_eHealReviveKitType = eHealKitType::NONE;
    eHealKitValueType m_HealReviveKitValueType = eHealKitValueType::HEALTH_PERCENTAGE;
    int m_HealValue = 0;
    int m_HealReviveKitMaxLimit = 0;  // the most that a player without a season pass can hold
    FIELDS_SOME_OF(StockItem, m_eHealReviveKitType, m_HealReviveKitValueType, m_HealValue, m_HealReviveKitMaxLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};

class HealthReviveKitCollection {
public:
    static std::vector<eHealKitType> GetAllHealReviveKitTypes();  // revive kits first
    static bool GetHealKitRevive(eHealKitType type);
    static bool GetHealKitTeam(eHealKitType type);
};

class AllianceHealReviveKit : public StockItem {
public:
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

class EnergyRefills : public StockItem {
public:
    eEnergyRefillsTypes m_eEnergyRefillsTypes = eEnergyRefillsTypes::ENERGY_REFILLS_UNITS;
    eEnergyMode m_eEnergyMode = eEnergyMode::DEFAULT;
    int m_EnergyUnits = 0;
    int m_MaxUnits = 0;  // the most refills that a player without a season pass can hold
    FIELDS_SOME_OF(StockItem, m_eEnergyRefillsTypes, m_eEnergyMode, m_EnergyUnits, m_MaxUnits)
    void InitItem() override;
    ItemInfo Unit() const override;
};

class AutoWinTicket : public StockItem {
public:
    eDifficulty m_diffType{};
    int m_maxQty = 0, m_partLimit = 0;
    FIELDS_SOME_OF(StockItem, m_diffType, m_maxQty, m_partLimit)
    void InitItem() override;
    ItemInfo Unit() const override;
};
