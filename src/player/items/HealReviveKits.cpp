#include "player/items/HealReviveKits.h"

#include "core/MatchTypes.h"

namespace {

constexpr int Kits = 16, Sizes = 4;

// The types 0 to 15 are kits: heal, revive, team heal and team revive, each in four sizes.
template <class Type>
bool IsKit(Type type) {
    return Number(type) >= 0 && Number(type) < Kits;
}
template <class Type>
bool Revives(Type type) {
    return IsKit(type) && Number(type) / Sizes % 2 == 1;
}
template <class Type>
bool IsForTeam(Type type) {
    return !(IsKit(type) && Number(type) < Kits / 2);
}
template <class Type>
int KitTier(Type type) {
    return IsKit(type) ? Number(type) % Sizes + 1 : 0;
}

}  // namespace

void HealReviveKit::InitItem() { SetKey(NameOf(m_eHealReviveKitType)); }
ItemInfo HealReviveKit::Unit() const {
    return Describe(Number(m_eHealReviveKitType), Number(m_HealReviveKitValueType), m_HealValue,
                    KitTier(m_eHealReviveKitType), m_HealReviveKitMaxLimit);
}

std::vector<eHealKitType> HealthReviveKitCollection::GetAllHealReviveKitTypes() {
    std::vector<eHealKitType> types;
    for (int kind : {1, 3, 0, 2})
        for (int size = 0; size < Sizes; ++size) types.push_back(eHealKitType(kind * Sizes + size));
    return types;
}
bool HealthReviveKitCollection::GetHealKitRevive(eHealKitType type) { return Revives(type); }
bool HealthReviveKitCollection::GetHealKitTeam(eHealKitType type) { return IsForTeam(type); }

void AllianceHealReviveKit::InitItem() { SetKey(NameOf(m_eAllianceHealReviveKitType)); }
ItemInfo AllianceHealReviveKit::Unit() const {
    return Describe(Number(m_eAllianceHealReviveKitType), Number(m_AllianceHealReviveKitValueType), m_HealValue,
                    KitTier(m_eAllianceHealReviveKitType), m_AllianceHealReviveKitMaxLimit);
}

bool AllianceHealthReviveKitCollection::GetAllianceHealKitRevive(eAllianceHealKitType type) { return Revives(type); }
int AllianceHealthReviveKitCollection::GetAllianceHealKitTier(eAllianceHealKitType type) { return KitTier(type); }

void EnergyRefills::InitItem() { SetKey(NameOf(m_eEnergyRefillsTypes), NameOf(m_eEnergyMode)); }
ItemInfo EnergyRefills::Unit() const {
    int type = Number(m_eEnergyRefillsTypes);
    return Describe(type, Number(m_eEnergyMode), m_EnergyUnits, type + 1, m_MaxUnits);
}

void AutoWinTicket::InitItem() { SetKey(NameOf(m_diffType)); }
ItemInfo AutoWinTicket::Unit() const {
    ItemInfo info(m_ItemCategory, Number(m_diffType), 0);
    info.QuantityMax = m_maxQty;  // a season pass doesn't raise this limit
    return info;
}
