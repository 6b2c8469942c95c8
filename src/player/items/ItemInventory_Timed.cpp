#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ScoreCalls.h"
#include "player/items/Boosts.h"
#include "player/items/HeldItems.h"
#include "player/items/InventoryEvents.h"
#include "player/items/ItemInventory.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"

namespace {

bool HasEnded(ExpiringItem& entry) { return entry.HasExpiry() && entry.MyTimer().UpdateTime() < 1; }

}  // namespace

bool ItemInventory::AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type, const std::string& id) {
    auto entry = Make<OwnedAlliancePointMultiplierItem>(type);
    if (!entry->m_AlliancePointMultiplierItem) return false;  // only a newer version of the game knows this multiplier
    if (!id.empty()) entry->m_ID = id;
    int held = GetAlliancePointMultiplierCount(type);
    if (held > 0 && held >= entry->MaxQuantity()) return false;
    entry->m_InventoryTimer.SetTimeInSeconds(GameClock::Seconds() +
                                             entry->m_AlliancePointMultiplierItem->m_InventoryExpiryTimeValue);
    m_OwnedAlliancePointMultiplierItem.push_back(entry);
    return true;
}
int ItemInventory::GetAlliancePointMultiplierCount(eAlliancePointMultiplierItemType type) const {
    return int(std::ranges::count_if(m_OwnedAlliancePointMultiplierItem, [type](auto& entry) {
        return entry->m_eAlliancePointMultiplierItemType == type;
    }));
}

bool ItemInventory::AddBadge(eBadgeType type) {
    if (auto badge = GetBadge(type)) return badge->ResetExpiryTime(), true;
    m_OwnedBadgeItem.Forget([type](auto& ended) { return ended.Type == type; });
    m_OwnedBadgeItem.push_back(Make<OwnedBadgeItem>(type));
    return true;
}
Ptr<OwnedBadgeItem> ItemInventory::GetBadge(eBadgeType type) const {
    return HeldItems::FindIf(m_OwnedBadgeItem, [type](auto& badge) { return badge.Type == type; });
}

bool ItemInventory::AddIconicPoints(ePointSource source, int quantity, std::int64_t endTime, const std::string& extra) {
    std::string key = OwnedIconicPoints::KeyOf(source, endTime);
    auto entry = HeldItems::FindIf(m_OwnedIconicPoints, [&](auto& points) { return points.Key == key; });
    if (entry) entry->TopUp(quantity, endTime);
    else m_OwnedIconicPoints.push_back(Make<OwnedIconicPoints>(source, quantity, endTime, extra));
    UpdateIconicPoints();
    return true;
}
std::int64_t ItemInventory::GetIconicPoints() const {
    std::int64_t sum = 0;
    for (const auto& entry : m_OwnedIconicPoints)
        if (entry->IsValid()) sum += entry->Quantity();
    return sum;
}
void ItemInventory::UpdateIconicPoints() {
    std::int64_t points = std::max<std::int64_t>(0, GetIconicPoints());
    if (QV_SignedIn::IsInitialized()) SendProfileScores({{"x9", std::to_string(points)}});
}

void ItemInventory::UpdateTimers() {
    for (Ptr<TimedBoost>& boost : m_ActiveBoostCollection) {
        if (!boost) continue;
        if (boost->m_BoostTimer.LastAtMost(std::int64_t(boost->m_ActiveDuration), QVAsyncTimer::WrongZone))
            SaveChanges::Changed(SaveChanges::MY_PLAYER);
        if (boost->IsOver()) boost.Reset(), InventoryEvents::OnBoostsChangedEvent();
    }
    m_OwnedAlliancePointMultiplierItem.Update([](auto& entry) { return entry.m_InventoryTimer.UpdateTime() < 1; });
    // Badges and iconic points follow only the service's clock, because this machine's clock may be wrong.
    if (!QV_SignedIn::IsTimerInitialized) return;
    m_OwnedBadgeItem.Update(HasEnded);
    if (m_OwnedIconicPoints.Update(HasEnded)) UpdateIconicPoints();
}
