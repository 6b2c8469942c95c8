#include "economy/EnergyRefills.h"

void EnergyRefills::InitItem() { SetKey(NameOf(m_eEnergyRefillsTypes), NameOf(m_eEnergyMode)); }
ItemInfo EnergyRefills::Unit() const {
    int type = Number(m_eEnergyRefillsTypes);
    return Describe(type, Number(m_eEnergyMode), m_EnergyUnits, type + 1, m_MaxUnits);
}
