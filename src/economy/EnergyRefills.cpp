#include "economy/EnergyRefills.h"

#include "characters/PlayerInventory.h"
#include "economy/Catalogue.h"
#include "economy/Warehouse.h"

void EnergyRefills::InitItem() { SetKey(NameOf(m_eEnergyRefillsTypes), NameOf(m_eEnergyMode)); }

void EnergyRefillsCollection::Initialize() {
    Catalogue::Load("ItemCollections/EnergyRefills/EnergyRefillsCollection.txt", *this, m_ListEnergyRefills);
}

Ptr<EnergyRefills> EnergyRefillsCollection::GetEnergyRefillsRef(eEnergyRefillsTypes type, eEnergyMode mode) const {
    return Catalogue::Find(m_ListEnergyRefills, [&](auto& refill) {
        return refill.m_eEnergyRefillsTypes == type && refill.m_eEnergyMode == mode;
    });
}

int EnergyRefillsCollection::GetEnergyRefillTier(eEnergyRefillsTypes type) {
    if (type == eEnergyRefillsTypes::ENERGY_REFILLS_UNITS) return 1;
    return type == eEnergyRefillsTypes::ENERGY_REFILLS_MAX ? 2 : 0;
}

OwnedEnergyRefills::OwnedEnergyRefills(eEnergyRefillsTypes type, eEnergyMode mode)
    : OwnedItem(eItemCategory::ENERGY_REFILLS),
      m_eEnergyRefillsTypes(type),
      m_eEnergyMode(mode),
      m_EnergyRefillsRef(Warehouse::Instance().MyEnergyRefillsCollection->GetEnergyRefillsRef(type, mode)) {
    if (!m_EnergyRefillsRef) m_EnergyRefillsRef = Make<EnergyRefills>();
}

ItemInfo OwnedEnergyRefills::Info() const {
    ItemInfo info(m_eCategory, Number(m_eEnergyRefillsTypes), Number(m_eEnergyMode), m_EnergyRefillsRef->m_EnergyUnits,
                  EnergyRefillsCollection::GetEnergyRefillTier(m_eEnergyRefillsTypes));
    info.QuantityMax = MaxQuantity();
    return info;
}

int OwnedEnergyRefills::MaxQuantity() const {
    return PlayerInventory::GetSeasonPassInventoryMaxCount(m_EnergyRefillsRef->m_MaxUnits);
}

void OwnedEnergyRefills::ClearItem() { OwnedItem::ClearItem(), m_EnergyRefillsRef = Make<EnergyRefills>(); }
