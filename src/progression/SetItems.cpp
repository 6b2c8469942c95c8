#include "progression/SetItems.h"

#include "core/GameTypes.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardItem.h"
#include "player/items/Warehouse.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"

static MapProgress* MapHere() {
    return MapPosition::Here() == eGameMode::ALLIANCE_EVENT ? PlayedMap::Progress() : nullptr;
}
static std::string KeyOf(const ItemInfo& item) { return ItemUsage::Key(item.Item, item.Subtype1, item.Subtype2); }
static const EventSetItemsUsage& SetRules() { return *Warehouse::Instance().m_AllianceEventSetItemsUsage; }

const EventSetItemsUsage::Used* SetItems::Used() {
    const MapProgress* map = MapHere();
    return map && SetRules().IsLimited() ? map->ItemsUsed() : nullptr;
}
bool SetItems::AreSpent() {
    const auto* used = Used();
    return used && SetRules().limit >= 0 && EventSetItemsUsage::Count(*used) >= SetRules().limit;
}
int SetItems::Left(const ItemInfo& item) {
    const auto* used = Used();
    return used ? SetRules().Left(KeyOf(item), *used) : EventSetItemsUsage::Unlimited;
}
void SetItems::Note(const ItemInfo& item, int count) {
    if (Used()) MapHere()->CountItems(KeyOf(item), count);
}
