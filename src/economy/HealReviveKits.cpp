#include "economy/HealReviveKits.h"

#include "characters/PlayerInventory.h"
#include "economy/Catalogue.h"
#include "economy/Warehouse.h"

namespace {

constexpr int Kits = 16, Sizes = 4;

// Heal, revive, team heal, team revive: four kinds of four sizes each.
template <class Type>
std::vector<Type> Kind(int kind) {
    std::vector<Type> types;
    for (int size = 0; size < Sizes; ++size) types.push_back(Type(kind * Sizes + size));
    return types;
}
template <class Type>
std::vector<Type> RevivingFirst() {
    std::vector<Type> types;
    for (int kind : {1, 3, 0, 2})
        for (Type type : Kind<Type>(kind)) types.push_back(type);
    return types;
}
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

ItemInfo Describe(eItemCategory category, int type, int valueType, int value, int tier, int maxQuantity) {
    ItemInfo info(category, type, valueType, value, tier);
    info.QuantityMax = maxQuantity;
    return info;
}

}  // namespace

void HealReviveKit::InitItem() { SetKey(NameOf(m_eHealReviveKitType)); }

void HealthReviveKitCollection::Initialize() {
    Catalogue::Load("ItemCollections/HealReviveKits/HealReviveCollection.txt", *this, m_HealReviveList);
}
Ptr<HealReviveKit> HealthReviveKitCollection::GetHealReviveKitRef(eHealKitType type) const {
    return Catalogue::Find(m_HealReviveList, [type](auto& kit) { return kit.m_eHealReviveKitType == type; });
}
std::vector<eHealKitType> HealthReviveKitCollection::GetAllHealReviveKitTypes() {
    return RevivingFirst<eHealKitType>();
}
bool HealthReviveKitCollection::GetHealKitRevive(eHealKitType type) { return Revives(type); }
bool HealthReviveKitCollection::GetHealKitTeam(eHealKitType type) { return IsForTeam(type); }

OwnedHealReviveKit::OwnedHealReviveKit(eHealKitType type)
    : OwnedItem(eItemCategory::HEAL_REVIVE_KIT),
      m_eHealthKitType(type),
      m_HealthKitRef(Warehouse::Instance().MyHealKitMasterCollection->GetHealReviveKitRef(type)) {}
ItemInfo OwnedHealReviveKit::Info() const {
    if (!m_HealthKitRef) return {};
    return Describe(m_eCategory, Number(m_eHealthKitType), Number(m_HealthKitRef->m_HealReviveKitValueType),
                    m_HealthKitRef->m_HealValue, KitTier(m_eHealthKitType), MaxQuantity());
}
int OwnedHealReviveKit::MaxQuantity() const {
    int limit = m_HealthKitRef ? m_HealthKitRef->m_HealReviveKitMaxLimit : 0;
    return PlayerInventory::GetSeasonPassInventoryMaxCount(limit);
}
void OwnedHealReviveKit::ClearItem() { OwnedItem::ClearItem(), m_HealthKitRef.Reset(); }

// ---- Alliance play ----

void AllianceHealReviveKit::InitItem() { SetKey(NameOf(m_eAllianceHealReviveKitType)); }

void AllianceHealthReviveKitCollection::Initialize() {
    Catalogue::Load("ItemCollections/AllianceHealReviveKits/AllianceHealReviveCollection.txt", *this,
                    m_AllianceHealReviveList);
}
Ptr<AllianceHealReviveKit> AllianceHealthReviveKitCollection::GetAllianceHealReviveKitRef(
    eAllianceHealKitType type) const {
    return Catalogue::Find(m_AllianceHealReviveList,
                           [type](auto& kit) { return kit.m_eAllianceHealReviveKitType == type; });
}
std::vector<eAllianceHealKitType> AllianceHealthReviveKitCollection::GetAllianceReviveKitTypes(bool team) {
    return Kind<eAllianceHealKitType>(team ? 3 : 1);
}
std::vector<eAllianceHealKitType> AllianceHealthReviveKitCollection::GetAllianceHealKitTypes(bool team) {
    return Kind<eAllianceHealKitType>(team ? 2 : 0);
}
bool AllianceHealthReviveKitCollection::GetAllianceHealKitRevive(eAllianceHealKitType type) { return Revives(type); }
bool AllianceHealthReviveKitCollection::GetAllianceHealKitTeam(eAllianceHealKitType type) { return IsForTeam(type); }
int AllianceHealthReviveKitCollection::GetAllianceHealKitTier(eAllianceHealKitType type) { return KitTier(type); }

AllianceOwnedHealReviveKit::AllianceOwnedHealReviveKit(eAllianceHealKitType type)
    : OwnedItem(eItemCategory::ALLIANCE_HEAL_REVIVE_KIT),
      m_eAllianceHealthKitType(type),
      m_AllianceHealthKitRef(
          Warehouse::Instance().MyAllianceHealKitMasterCollection->GetAllianceHealReviveKitRef(type)) {}
ItemInfo AllianceOwnedHealReviveKit::Info() const {
    if (!m_AllianceHealthKitRef) return {};
    const AllianceHealReviveKit& kit = *m_AllianceHealthKitRef;
    return Describe(m_eCategory, Number(m_eAllianceHealthKitType), Number(kit.m_AllianceHealReviveKitValueType),
                    kit.m_HealValue, KitTier(m_eAllianceHealthKitType), MaxQuantity());
}
int AllianceOwnedHealReviveKit::MaxQuantity() const {
    int limit = m_AllianceHealthKitRef ? m_AllianceHealthKitRef->m_AllianceHealReviveKitMaxLimit : 0;
    return PlayerInventory::GetSeasonPassInventoryMaxCount(limit);
}
void AllianceOwnedHealReviveKit::ClearItem() { OwnedItem::ClearItem(), m_AllianceHealthKitRef.Reset(); }
