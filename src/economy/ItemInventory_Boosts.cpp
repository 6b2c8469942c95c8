#include "economy/Boosts.h"
#include "economy/ItemFamily.h"
#include "economy/ItemInventory.h"

// The boosts that run, each in the slot of its type.

Ptr<TimedBoost> ItemInventory::Equip(const Thing& boost) {
    if (Count(boost) < 1) return {};
    Take(boost);
    return ItemFamily::Find(boost).As<TimedBoost>()->Copy();
}

// Health and attack go together, but neither with a super boost.
std::vector<eBoostType> ItemInventory::GetBoostTypesOverridden(eBoostType type) {
    using T = eBoostType;
    if (type == T::HP_BOOST || type == T::ATK_BOOST) return {type, T::SUPER_BOOST};
    if (type == T::SUPER_BOOST) return {T::HP_BOOST, T::ATK_BOOST, T::SUPER_BOOST};
    if (type == T::XP_BOOST || type == T::CASH_MULTIPLIER_BOOST) return {type};
    return {};
}
void ItemInventory::AddBoostToActiveCollection(const Ptr<TimedBoost>& boost) {
    for (eBoostType other : GetBoostTypesOverridden(eBoostType(boost->Slot())))
        m_ActiveBoostCollection[std::size_t(other)].Reset();
    if (boost->Slot() >= 0) m_ActiveBoostCollection[std::size_t(boost->Slot())] = boost;
}
std::vector<Ptr<BoostBase>> ItemInventory::GetActiveBoostsOfTypes(const std::vector<eBoostType>& types) const {
    std::vector<Ptr<BoostBase>> active;
    for (eBoostType type : EnumValues<eBoostType>())
        if (auto boost = std::ranges::count(types, type) ? GetActiveBoost(type) : nullptr) active.push_back(boost);
    return active;
}
Ptr<BoostBase> ItemInventory::GetActiveBoost(eBoostType type) const {
    bool isSlot = type > eBoostType::NONE && type < eBoostType::MAX;
    return isSlot ? m_ActiveBoostCollection[std::size_t(type)].As<BoostBase>() : Ptr<BoostBase>();
}
Ptr<VersusBoostBase> ItemInventory::GetActiveVersusBoost() const {
    return m_ActiveBoostCollection.back().As<VersusBoostBase>();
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
