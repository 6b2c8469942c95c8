#include <set>

#include "core/BoostTypes.h"
#include "player/items/Boosts.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"

Ptr<TimedBoost> ItemInventory::Equip(const Thing& boost) {
    if (Count(boost) < 1) return {};
    Take(boost);
    return ItemFamily::Find(boost).As<TimedBoost>()->Copy();
}

static std::set<eCharStatTypeID> StatsRaisedBy(eBoostType type) {
    std::set<eCharStatTypeID> stats;
    for (const auto& boost : Warehouse::All<BoostBase>())
        if (boost->m_eBoostType == type) stats.insert(boost->m_eStatTypes.begin(), boost->m_eStatTypes.end());
    return stats;
}

// A new boost ends running boosts that raise the same stats.
std::vector<eBoostType> ItemInventory::GetBoostTypesOverridden(eBoostType type) {
    if (type <= eBoostType::NONE || type >= eBoostType::MAX) return {};
    const auto raised = StatsRaisedBy(type);
    std::vector<eBoostType> types = EnumValues<eBoostType>();
    std::erase_if(types, [&](eBoostType other) {
        const auto others = StatsRaisedBy(other);
        return other != type && std::ranges::none_of(others, [&](auto stat) { return raised.contains(stat); });
    });
    return types;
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
