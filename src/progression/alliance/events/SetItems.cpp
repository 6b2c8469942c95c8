#include "progression/alliance/events/SetItems.h"

#include "player/items/EventSetItemsUsage.h"
#include "player/items/ItemInfo.h"
#include "player/items/Warehouse.h"
#include "progression/MapPosition.h"
#include "progression/alliance/events/AllianceEventProgressionData.h"
#include "progression/events/EventData.h"

static AllianceEventProgressionData* Map() {
    bool isThere = MapPosition::Here() == eGameMode::ALLIANCE_EVENT;
    return isThere ? AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent) : nullptr;
}
static std::string KeyOf(const ItemInfo& item) { return ItemUsage::Key(item.Item, item.Subtype1, item.Subtype2); }
static const EventSetItemsUsage& SetRules() { return *Warehouse::Instance().m_AllianceEventSetItemsUsage; }

const UserStats* SetItems::Used() {
    const auto* map = Map();
    return map && SetRules().IsLimited() ? map->OwnStats() : nullptr;
}
bool SetItems::AreSpent() {
    const UserStats* used = Used();
    return used && SetRules().limit >= 0 && EventSetItemsUsage::Count(used->ItemsUsed) >= SetRules().limit;
}
int SetItems::Left(const ItemInfo& item) {
    const UserStats* used = Used();
    return used ? SetRules().Left(KeyOf(item), used->ItemsUsed) : EventSetItemsUsage::Unlimited;
}
void SetItems::Note(const ItemInfo& item, int count) {
    if (Used()) Map()->CountItems(KeyOf(item), count);
}
