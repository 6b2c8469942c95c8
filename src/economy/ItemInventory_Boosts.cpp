#include "economy/Boosts.h"
#include "economy/HeldItems.h"
#include "economy/ItemInventory.h"
#include "economy/Warehouse.h"
#include "ui/events/PanelMenuPlayerEvents.h"

// Boosts in store and in their slots. The three families work alike.

namespace {

// The slots that stand to be emptied when a boost of a type is used: health and attack go together, but neither with a
// super boost.
template <class Type>
std::vector<Type> Overridden(Type type, Type health, Type attack, Type super, Type xp) {
    if (type == health) return {health, super};
    if (type == attack) return {attack, super};
    if (type == super) return {health, attack, super};
    if (type == xp) return {xp};
    return {};
}

// A unit goes out, and a fresh entry for the slot comes back.
template <class Entry, class Id>
Ptr<Entry> Equip(const Ptr<Entry>& held, Id id) {
    if (HeldItems::Count(held) < 1) return {};
    HeldItems::Remove(held);
    return Make<Entry>(id);
}

// The boosts in these slots, in the order of the slots.
template <class Boost, class Slots, class Type>
std::vector<Ptr<Boost>> Active(const Slots& slots, const std::vector<Type>& types,
                               Ptr<Boost> Slots::mapped_type::element_type::*boost) {
    std::vector<Ptr<Boost>> active;
    for (Type type = Type(0); type < Type::MAX; type = Type(Number(type) + 1)) {
        auto* entry = slots.Find(type);
        if (std::ranges::count(types, type) && entry && *entry) active.push_back((**entry).*boost);
    }
    return active;
}

// Lets each active boost look at its clock; one that is over empties its slot meanwhile.
template <class Slots, class Update>
void Tick(const Slots& slots, Update update) {
    auto now = slots;
    for (const auto& [type, entry] : now)
        if (entry) update(*entry);
}

void TellCurrencyBadge(const Ptr<BoostBase>& boost) {
    if (boost && boost->m_eBoostType == eBoostType::CASH_MULTIPLIER_BOOST)
        PanelMenuPlayerEvents::OnCurrencyBadgeEvent();
}

}  // namespace

void ItemInventory::InitializeActiveBoostCollection() {
    for (int slot = 0; slot < Number(eBoostType::MAX); ++slot) m_ActiveBoostCollection[eBoostType(slot)].Reset();
}

// ---- Boosts ----

bool ItemInventory::AddBoostToInventory(eBoostID id) {
    if (!HeldItems::AddOne(m_OwnedBoostCollection, id, [&] { return Make<OwnedBoostInfo>(id); })) return false;
    TellCurrencyBadge(GetBoostFromInventory(id));
    return true;
}
Ptr<BoostBase> ItemInventory::GetBoostFromInventory(eBoostID id) const {
    auto entry = GetBoostInfoFromInventory(id);
    return entry ? entry->m_BoostBaseRef : Ptr<BoostBase>();
}
Ptr<OwnedBoostInfo> ItemInventory::GetBoostInfoFromInventory(eBoostID id) const {
    return HeldItems::Find(m_OwnedBoostCollection, id);
}
int ItemInventory::GetBoostCount(eBoostID id) const { return HeldItems::Count(GetBoostInfoFromInventory(id)); }
std::vector<ItemInfo> ItemInventory::GetBoostItems() const { return HeldItems::List(m_OwnedBoostCollection); }
Ptr<OwnedBoostInfo> ItemInventory::EquipBoostFromInventory(eBoostID id) {
    auto equipped = Equip(GetBoostInfoFromInventory(id), id);
    if (equipped) TellCurrencyBadge(equipped->m_BoostBaseRef);
    return equipped;
}
void ItemInventory::RemoveBoostFromInventory(eBoostID id, int count) {
    HeldItems::Remove(GetBoostInfoFromInventory(id), count);
}

std::vector<eBoostType> ItemInventory::GetBoostTypesOverridden(eBoostType type) {
    if (type == eBoostType::CASH_MULTIPLIER_BOOST) return {type};
    return Overridden(type, eBoostType::HP_BOOST, eBoostType::ATK_BOOST, eBoostType::SUPER_BOOST, eBoostType::XP_BOOST);
}
void ItemInventory::AddBoostToActiveCollection(const Ptr<OwnedBoostInfo>& entry) {
    eBoostType type = Warehouse::Instance().BoostMasterCollection->GetBoostTypeByKey(entry->m_eBoostID);
    for (eBoostType other : GetBoostTypesOverridden(type)) m_ActiveBoostCollection[other].Reset();
    if (type != eBoostType::NONE) m_ActiveBoostCollection[type] = entry;
}
std::vector<Ptr<BoostBase>> ItemInventory::GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const {
    return Active(m_ActiveBoostCollection, types, &OwnedBoostInfo::m_BoostBaseRef);
}
Ptr<BoostBase> ItemInventory::GetActiveBoost(eBoostType type) const {
    auto entry = HeldItems::Find(m_ActiveBoostCollection, type);
    return entry ? entry->m_BoostBaseRef : Ptr<BoostBase>();
}
Ptr<ATK_Boost> ItemInventory::GetActiveATK_Boost() const {
    return GetActiveBoost(eBoostType::ATK_BOOST).As<ATK_Boost>();
}
Ptr<HP_Boost> ItemInventory::GetActiveHP_Boost() const { return GetActiveBoost(eBoostType::HP_BOOST).As<HP_Boost>(); }
Ptr<SuperBoost> ItemInventory::GetActiveSuperBoost() const {
    return GetActiveBoost(eBoostType::SUPER_BOOST).As<SuperBoost>();
}
Ptr<Cash_Multiplier> ItemInventory::GetActiveCashMultiplier() const {
    return GetActiveBoost(eBoostType::CASH_MULTIPLIER_BOOST).As<Cash_Multiplier>();
}
void ItemInventory::RemoveActiveBoost(eBoostID id) {
    eBoostType type = Warehouse::Instance().BoostMasterCollection->GetBoostTypeByKey(id);
    if (auto* slot = m_ActiveBoostCollection.Find(type)) slot->Reset();
}
void ItemInventory::UpdateAllActiveBoostTimers() {
    Tick(m_ActiveBoostCollection, [](const OwnedBoostInfo& entry) { entry.m_BoostBaseRef->UpdateBoostTimer(); });
}

// ---- Versus boosts ----

bool ItemInventory::AddVSBoostToInventory(eVSBoostID id) {
    return HeldItems::AddOne(m_OwnedVsBoostCollection, id, [&] { return Make<OwnedVersusBoostInfo>(id); });
}
Ptr<OwnedVersusBoostInfo> ItemInventory::GetVSBoostInfoFromInventory(eVSBoostID id) const {
    return HeldItems::Find(m_OwnedVsBoostCollection, id);
}
int ItemInventory::GetVSBoostCount(eVSBoostID id) const { return HeldItems::Count(GetVSBoostInfoFromInventory(id)); }
std::vector<ItemInfo> ItemInventory::GetVSBoostItems() const { return HeldItems::List(m_OwnedVsBoostCollection); }
Ptr<OwnedVersusBoostInfo> ItemInventory::EquipVSBoostFromInventory(eVSBoostID id) {
    return Equip(GetVSBoostInfoFromInventory(id), id);
}
void ItemInventory::AddVSBoostToActiveCollection(const Ptr<OwnedVersusBoostInfo>& entry) {
    if (!entry) return;
    eVSBoostType type = Warehouse::Instance().VsBoostCollection->GetVSBoostTypeByKey(entry->m_eVSBoostID);
    if (type != eVSBoostType::NONE) m_ActiveVsBoostCollection[type] = entry;
}
std::vector<Ptr<VersusBoostBase>> ItemInventory::GetActiveVersusBoostsOfTypes(
    const std::vector<eVSBoostType>& types) const {
    return Active(m_ActiveVsBoostCollection, types, &OwnedVersusBoostInfo::m_VSBoostBaseRef);
}
void ItemInventory::RemoveActiveVSBoost(eVSBoostID id) {
    eVSBoostType type = Warehouse::Instance().VsBoostCollection->GetVSBoostTypeByKey(id);
    if (auto* slot = m_ActiveVsBoostCollection.Find(type)) slot->Reset();
}
void ItemInventory::UpdateAllActiveVSBoostTimers() {
    Tick(m_ActiveVsBoostCollection,
         [](const OwnedVersusBoostInfo& entry) { entry.m_VSBoostBaseRef->UpdateVSBoostTimer(); });
}

// ---- Alliance boosts ----

bool ItemInventory::AddAllianceBoostToInventory(eAllianceBoostID id) {
    return HeldItems::AddOne(m_OwnedAllianceBoostCollection, id, [&] { return Make<OwnedAllianceBoostInfo>(id); });
}
bool ItemInventory::CheckAddAllianceBoost(eAllianceBoostID id, int count) const {
    return HeldItems::Fits(GetAllianceBoostInfoFromInventory(id), count);
}
Ptr<AllianceBoostBase> ItemInventory::GetAllianceBoostFromInventory(eAllianceBoostID id) const {
    auto entry = GetAllianceBoostInfoFromInventory(id);
    return entry ? entry->m_AllianceBoostBaseRef : Ptr<AllianceBoostBase>();
}
Ptr<OwnedAllianceBoostInfo> ItemInventory::GetAllianceBoostInfoFromInventory(eAllianceBoostID id) const {
    return HeldItems::Find(m_OwnedAllianceBoostCollection, id);
}
int ItemInventory::GetAllianceBoostCount(eAllianceBoostID id) const {
    return HeldItems::Count(GetAllianceBoostInfoFromInventory(id));
}
std::vector<ItemInfo> ItemInventory::GetAllianceBoostItems() const {
    return HeldItems::List(m_OwnedAllianceBoostCollection);
}
Ptr<OwnedAllianceBoostInfo> ItemInventory::EquipAllianceBoostFromInventory(eAllianceBoostID id) {
    return Equip(GetAllianceBoostInfoFromInventory(id), id);
}
void ItemInventory::RemoveAllianceBoostFromInventory(eAllianceBoostID id, int count) {
    HeldItems::Remove(GetAllianceBoostInfoFromInventory(id), count);
}
std::vector<eAllianceBoostType> ItemInventory::GetAllianceBoostTypesOverridden(eAllianceBoostType type) {
    return Overridden(type, eAllianceBoostType::ALLIANCE_HP_BOOST, eAllianceBoostType::ALLIANCE_ATK_BOOST,
                      eAllianceBoostType::ALLIANCE_SUPER_BOOST, eAllianceBoostType::ALLIANCE_XP_BOOST);
}
void ItemInventory::AddAllianceBoostToActiveCollection(const Ptr<OwnedAllianceBoostInfo>& entry) {
    eAllianceBoostType type =
        Warehouse::Instance().AllianceBoostMasterCollection->GetBoostTypeByKey(entry->m_eAllianceBoostID);
    for (eAllianceBoostType other : GetAllianceBoostTypesOverridden(type))
        m_ActiveAllianceBoostCollection[other].Reset();
    if (type != eAllianceBoostType::NONE) m_ActiveAllianceBoostCollection[type] = entry;
}
std::vector<Ptr<AllianceBoostBase>> ItemInventory::GetActiveAllianceBoostsOfTypes(
    const std::vector<eAllianceBoostType>& types) const {
    return Active(m_ActiveAllianceBoostCollection, types, &OwnedAllianceBoostInfo::m_AllianceBoostBaseRef);
}
void ItemInventory::RemoveActiveAllianceBoost(eAllianceBoostID id) {
    eAllianceBoostType type = Warehouse::Instance().AllianceBoostMasterCollection->GetBoostTypeByKey(id);
    if (auto* slot = m_ActiveAllianceBoostCollection.Find(type)) slot->Reset();
}
void ItemInventory::UpdateAllActiveAllianceBoostTimers() {
    Tick(m_ActiveAllianceBoostCollection,
         [](const OwnedAllianceBoostInfo& entry) { entry.m_AllianceBoostBaseRef->UpdateAlllianceBoostTimer(); });
}
