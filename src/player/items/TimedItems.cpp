#include "player/items/TimedItems.h"

#include "config/Localization.h"
#include "core/Currency.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "core/TextRecord.h"
#include "engine/base/Guid.h"
#include "player/AccountLevel.h"
#include "player/GameParts.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Catalogue.h"
#include "player/items/EconomyEvents.h"
#include "player/items/Warehouse.h"

namespace {

std::int64_t EndAfter(std::int64_t seconds) {
    return seconds < 1 ? QVAsyncTimer::NotSet : GameClock::Seconds() + seconds;
}

}  // namespace

// ---- Badges ----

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

// ---- Points of honour ----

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

// ---- Alliance multipliers ----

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

// ---- Season passes ----

void SeasonPass::InitItem() {
    m_ItemCategory = eItemCategory::SEASON_PASS;
    SetKey(NameOf(m_eSeasonPassCollectionType));
}

void SeasonPassCollection::Init() {
    Catalogue::Load("SeasonPass/SeasonPassCollection.txt", *this, m_SeasonPassCollectionList);
}
// The next season's pass may have the same type. One that hasn't ended comes first.
Ptr<SeasonPass> SeasonPassCollection::GetSeasonPassReference(eSeasonPassType type) const {
    auto isOfType = [type](auto& pass) { return pass.m_eSeasonPassCollectionType == type; };
    auto lasts = [=, now = GameClock::Seconds()](auto& pass) { return isOfType(pass) && now < pass.m_EndTime; };
    auto pass = Catalogue::Find(m_SeasonPassCollectionList, lasts);
    return pass ? pass : Catalogue::Find(m_SeasonPassCollectionList, isOfType);
}
Ptr<SeasonPass> SeasonPassCollection::GetSeasonPassReference(int uniqueId) const {
    if (uniqueId < 1) return {};
    return Catalogue::Find(m_SeasonPassCollectionList, [=](auto& pass) { return pass.m_PassUniqueID == uniqueId; });
}
std::string SeasonPassCollection::GetSeasonPassName(eSeasonPassType type) const {
    auto pass = GetSeasonPassReference(type);
    return pass ? Localize(pass->m_NameKey) : std::string();
}
std::int64_t SeasonPassCollection::GetSeasonPassEndTime(eSeasonPassType type) const {
    auto pass = GetSeasonPassReference(type);
    return pass ? pass->m_EndTime : -1;
}
Ptr<SeasonPass> SeasonPassCollection::GetActiveSeasonPass() const {
    if (!AccountLevel::IsModeOpen(eGameMode::PVE_EVENT)) return {};
    std::int64_t now = GameClock::Seconds();
    return Catalogue::Find(m_SeasonPassCollectionList, [now](auto& pass) { return pass.GetValid(now); });
}
eSeasonPassType SeasonPassCollection::GetActiveSeasonPassType() const {
    auto pass = GetActiveSeasonPass();
    return pass ? pass->m_eSeasonPassCollectionType : eSeasonPassType::NONE;
}

OwnedSeasonPass::OwnedSeasonPass() : OwnedItem(eItemCategory::SEASON_PASS) {}

// Copies the times and the name.
void OwnedSeasonPass::Follow(const SeasonPass& pass) {
    m_StartTime = pass.m_StartTime, m_EndTime = pass.m_EndTime;
    m_NameKey = pass.m_NameKey;
    EconomyEvents::OnSeasonPassEnds(m_EndTime);
}

void OwnedSeasonPass::AllotSeasonPass(eSeasonPassType type) {
    const SeasonPassCollection& passes = *Warehouse::Instance().MySeasonPassCollection;
    auto pass = passes.GetSeasonPassReference(type);
    if (!pass) return;
    m_eSeasonPassType = type;
    m_PassUniqueID = pass->m_PassUniqueID;
    Follow(*pass);
    PlayerInventory::OnSeasonPassChangedEvent(passes.GetSeasonPassActive(), true);
    if (GameParts::Inventory()) GameParts::Inventory()->TryMoveValidItemsFromStash();
}

// Finds the player's pass again if it was dropped too soon, because the clock was ahead.
static Ptr<SeasonPass> PassToRestore(const OwnedSeasonPass& own, std::int64_t now) {
    return Catalogue::Find(Warehouse::Instance().MySeasonPassCollection->m_SeasonPassCollectionList, [&](auto& pass) {
        return own.m_PassUniqueID > 0 && pass.m_PassUniqueID == own.m_PassUniqueID && pass.GetValid(now);
    });
}

void OwnedSeasonPass::ValidateSeasonPass() {
    std::int64_t now = GameClock::Seconds();
    if (m_eSeasonPassType == eSeasonPassType::NONE) {
        if (auto pass = PassToRestore(*this, now)) AllotSeasonPass(pass->m_eSeasonPassCollectionType);
        return;
    }
    if (now < m_EndTime) return;
    m_eSeasonPassType = eSeasonPassType::NONE;
    PlayerInventory::OnSeasonPassChangedEvent(Warehouse::Instance().MySeasonPassCollection->GetSeasonPassActive(),
                                              false);
    if (!GameParts::Inventory()) return;
    GameParts::Inventory()->ValidateSeasonItems(now);
    GameParts::Inventory()->MoveAllExtraItemsToStash();
}

void OwnedSeasonPass::ValidateFromSeasonPassCollection() {
    auto pass = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassReference(m_PassUniqueID);
    if (pass && pass->m_EndTime != m_EndTime) Follow(*pass);
}

void OwnedSeasonPass::Saved(TextRecord::Fields& text) {
    text(m_eSeasonPassType, m_StartTime, m_EndTime, m_NameKey, m_PassUniqueID);
}
