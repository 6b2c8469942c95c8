#include "player/items/TimedItems.h"

#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "engine/base/Guid.h"
#include "player/items/Catalogue.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsTimedItems =
    (Warehouse::Holds<&Warehouse::BadgeDataCollection, &BadgeDataCollection::Initialize>(),
     Warehouse::Holds<&Warehouse::MyAlliancePointMultiplierCollection,
                      &AlliancePointMultiplierCollection::Initialize>());

namespace {

std::int64_t EndAfter(std::int64_t seconds) {
    return seconds < 1 ? QVAsyncTimer::NotSet : GameClock::Seconds() + seconds;
}

}  // namespace

void BadgeDataCollection::Initialize() {
    iCDNZuvioJSON::ReadInto("ItemCollections/Badges/BadgeDataCollection.txt", *this);
}

const BadgeData* BadgeDataCollection::GetBadgeData(eBadgeType type) const {
    if (type <= eBadgeType::None || type >= eBadgeType::Max) return nullptr;
    auto badge = std::ranges::find(m_BadgeList, type, &BadgeData::type);
    return badge == m_BadgeList.end() ? nullptr : &*badge;
}

OwnedBadgeItem::OwnedBadgeItem(eBadgeType type)
    : ExpiringItem(eItemCategory::BADGE), dataRef(Warehouse::Instance().BadgeDataCollection->GetBadgeData(type)) {
    if (!dataRef) return;
    Type = type;
    ResetExpiryTime();
    SetQuantity(1);
}
void OwnedBadgeItem::ResetExpiryTime() {
    if (dataRef) m_Timer.SetTimeInSeconds(EndAfter(dataRef->expiryTimeSeconds));
}
bool OwnedBadgeItem::IsValid() const { return dataRef && !IsExpired(); }
ItemInfo OwnedBadgeItem::Info() const {
    ItemInfo info(m_eCategory, Number(Type));
    info.QuantityMax = -1;
    return info;
}
void OwnedBadgeItem::Saved(TextRecord::Fields& text) { text(Type, m_Timer.m_TimeInSeconds); }

std::string OwnedIconicPoints::KeyOf(ePointSource source, std::int64_t end) {
    return fmt::format("{}+{}", Number(source), end < 1 ? QVAsyncTimer::NotSet : end);
}
OwnedIconicPoints::OwnedIconicPoints(std::string_view text) : ExpiringItem(eItemCategory::ICONIC_POINT) {
    LoadData(text);
}
OwnedIconicPoints::OwnedIconicPoints(ePointSource source, int quantity, std::int64_t expiryTime, std::string extra)
    : ExpiringItem(eItemCategory::ICONIC_POINT),
      Source(source),
      Extra(std::move(extra)),
      Key(KeyOf(source, expiryTime)) {
    TopUp(quantity, expiryTime);
}
void OwnedIconicPoints::TopUp(int quantity, std::int64_t expiryTime) {
    m_Timer.SetTimeInSeconds(expiryTime < 1 ? QVAsyncTimer::NotSet : expiryTime);
    if (quantity > 0) AddQuantity(quantity);
}
bool OwnedIconicPoints::IsValid() const {
    return Source > ePointSource::None && Source < ePointSource::Max && !IsExpired();
}
void OwnedIconicPoints::Saved(TextRecord::Fields& text) {
    text(Source, quantity_, m_Timer.m_TimeInSeconds, Extra);
    if (text.reads) Key = KeyOf(Source, m_Timer.m_TimeInSeconds);
}

void AlliancePointMultiplierItem::InitItem() {
    m_ItemCategory = eItemCategory::ALLIANCE_POINT_MULTIPLIER;
    SetKey(NameOf(m_eAlliancePointMultiplierItemType));
}

void AlliancePointMultiplierCollection::Initialize() {
    Catalogue::Load("ItemCollections/AllianceData/AlliancePointMultiplier.txt", *this,
                    m_ListAlliancePointMultiplierItems);
}
Ptr<AlliancePointMultiplierItem> AlliancePointMultiplierCollection::GetAlliancePointMultiplierItemsRef(
    eAlliancePointMultiplierItemType type) const {
    return Catalogue::Find(m_ListAlliancePointMultiplierItems,
                           [type](auto& item) { return item.m_eAlliancePointMultiplierItemType == type; });
}

OwnedAlliancePointMultiplierItem::OwnedAlliancePointMultiplierItem(eAlliancePointMultiplierItemType type)
    : OwnedItem(eItemCategory::ALLIANCE_POINT_MULTIPLIER),
      m_eAlliancePointMultiplierItemType(type),
      m_AlliancePointMultiplierItem(
          Warehouse::Instance().MyAlliancePointMultiplierCollection->GetAlliancePointMultiplierItemsRef(type)) {
    SetQuantity(1);
    m_ID = NewGuid();
}
ItemInfo OwnedAlliancePointMultiplierItem::Info() const {
    ItemInfo info(m_eCategory, Number(m_eAlliancePointMultiplierItemType), -1, 0, -1);
    info.QuantityMax = MaxQuantity();
    return info;
}
int OwnedAlliancePointMultiplierItem::MaxQuantity() const {
    return m_AlliancePointMultiplierItem ? m_AlliancePointMultiplierItem->m_maxQty : 0;
}
void OwnedAlliancePointMultiplierItem::Saved(TextRecord::Fields& text) {
    text(m_eAlliancePointMultiplierItemType, m_InventoryTimer.m_TimeInSeconds, m_Timer.m_TimeInSeconds, m_ID);
}
