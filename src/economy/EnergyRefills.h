#pragma once
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/OwnedItem.h"
#include "economy/StoreItem.h"

// Gives back energy of one mode: some units, or all of it.
class EnergyRefills : public StoreItem {
public:
    EnergyRefills() : StoreItem(eItemCategory::ENERGY_REFILLS) {}
    eEnergyRefillsTypes m_eEnergyRefillsTypes = eEnergyRefillsTypes::ENERGY_REFILLS_UNITS;
    eEnergyMode m_eEnergyMode = eEnergyMode::DEFAULT;
    int m_EnergyUnits = 0;
    int m_MaxUnits = 0;  // the most refills that the player can hold
    FIELDS_SOME_OF(StoreItem, m_eEnergyRefillsTypes, m_eEnergyMode, m_EnergyUnits, m_MaxUnits)
    void InitItem() override;
};

class EnergyRefillsCollection {
public:
    std::vector<Ptr<EnergyRefills>> m_ListEnergyRefills;
    FIELDS(m_ListEnergyRefills)
    void Initialize();
    Ptr<EnergyRefills> GetEnergyRefillsRef(eEnergyRefillsTypes type, eEnergyMode mode) const;
    static int GetEnergyRefillTier(eEnergyRefillsTypes type);
};

class OwnedEnergyRefills : public OwnedItem {
public:
    OwnedEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode);
    eEnergyRefillsTypes m_eEnergyRefillsTypes;
    eEnergyMode m_eEnergyMode;
    Ptr<EnergyRefills> m_EnergyRefillsRef;  // one of 0 units when the catalogue lacks it
    ItemInfo Info() const override;
    int MaxQuantity() const override;
    void ClearItem() override;
};
