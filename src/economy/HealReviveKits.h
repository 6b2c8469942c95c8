#pragma once
#include <vector>

#include "economy/OwnedItem.h"
#include "economy/StoreItem.h"

// Kits heal robots between fights or bring defeated ones back.
class HealReviveKit : public StoreItem {
public:
    HealReviveKit() : StoreItem(eItemCategory::HEAL_REVIVE_KIT) {}
    eHealKitType m_eHealReviveKitType = eHealKitType::NONE;
    eHealKitValueType m_HealReviveKitValueType = eHealKitValueType::HEALTH_PERCENTAGE;
    int m_HealValue = 0;
    int m_HealReviveKitMaxLimit = 0;  // the most that the player can hold
    FIELDS_SOME_OF(StoreItem, m_eHealReviveKitType, m_HealReviveKitValueType, m_HealValue, m_HealReviveKitMaxLimit)
    void InitItem() override;
};

class HealthReviveKitCollection {
public:
    std::vector<Ptr<HealReviveKit>> m_HealReviveList;  // one of each kind
    FIELDS(m_HealReviveList)
    void Initialize();
    Ptr<HealReviveKit> GetHealReviveKitRef(eHealKitType type) const;

    static std::vector<eHealKitType> GetAllHealReviveKitTypes();  // reviving ones first
    static bool GetHealKitRevive(eHealKitType type);
    static bool GetHealKitTeam(eHealKitType type);
};

class OwnedHealReviveKit : public OwnedItem {
public:
    explicit OwnedHealReviveKit(eHealKitType type);
    eHealKitType m_eHealthKitType;
    Ptr<HealReviveKit> m_HealthKitRef;
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};

// The same for alliance play.
class AllianceHealReviveKit : public StoreItem {
public:
    AllianceHealReviveKit() : StoreItem(eItemCategory::ALLIANCE_HEAL_REVIVE_KIT) {}
    eAllianceHealKitType m_eAllianceHealReviveKitType = eAllianceHealKitType::NONE;
    eAllianceHealKitValueType m_AllianceHealReviveKitValueType = eAllianceHealKitValueType::ALLIANCE_HEALTH_PERCENTAGE;
    int m_HealValue = 0;
    int m_AllianceHealReviveKitMaxLimit = 0;
    FIELDS_SOME_OF(StoreItem, m_eAllianceHealReviveKitType, m_AllianceHealReviveKitValueType, m_HealValue,
                   m_AllianceHealReviveKitMaxLimit)
    void InitItem() override;
};

class AllianceHealthReviveKitCollection {
public:
    std::vector<Ptr<AllianceHealReviveKit>> m_AllianceHealReviveList;
    FIELDS(m_AllianceHealReviveList)
    void Initialize();
    Ptr<AllianceHealReviveKit> GetAllianceHealReviveKitRef(eAllianceHealKitType type) const;

    static std::vector<eAllianceHealKitType> GetAllianceReviveKitTypes(bool team);
    static std::vector<eAllianceHealKitType> GetAllianceHealKitTypes(bool team);
    static bool GetAllianceHealKitRevive(eAllianceHealKitType type);
    static bool GetAllianceHealKitTeam(eAllianceHealKitType type);
    static int GetAllianceHealKitTier(eAllianceHealKitType type);
};

class AllianceOwnedHealReviveKit : public OwnedItem {
public:
    explicit AllianceOwnedHealReviveKit(eAllianceHealKitType type);
    eAllianceHealKitType m_eAllianceHealthKitType;
    Ptr<AllianceHealReviveKit> m_AllianceHealthKitRef;
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};
