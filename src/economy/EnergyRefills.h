#pragma once
#include <vector>

#include "characters/CharacterTypes.h"
#include "economy/ItemCategory.h"
#include "economy/ItemTypes.h"
#include "economy/Stock.h"

// Gives back energy of one mode: some units, or all of it.
class EnergyRefills : public StockItem {
public:
    EnergyRefills() : StockItem(eItemCategory::ENERGY_REFILLS) {}
    eEnergyRefillsTypes m_eEnergyRefillsTypes = eEnergyRefillsTypes::ENERGY_REFILLS_UNITS;
    eEnergyMode m_eEnergyMode = eEnergyMode::DEFAULT;
    int m_EnergyUnits = 0;
    int m_MaxUnits = 0;  // the most refills that the player can hold
    FIELDS_SOME_OF(StockItem, m_eEnergyRefillsTypes, m_eEnergyMode, m_EnergyUnits, m_MaxUnits)
    void InitItem() override;
    ItemInfo Unit() const override;
};
