#include "player/offers/OfferManager.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/PluginsManager.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Text.h"
#include "platform/util/QVImageUtil.h"
#include "player/TutorialProgressionData.h"
#include "player/offers/OfferDay.h"
#include "player/offers/OfferRules.h"
#include "player/offers/OfferSaveData.h"
#include "player/offers/OfferWarehouse.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreRecords.h"
#include "ui/events/PanelMenuStoreEvents.h"

OfferManager& OfferManager::Instance() {
    static OfferManager manager;
    return manager;
}

namespace {

// Offers are off until the player has finished the tutorial of the story.
bool OffersAreOn(bool areSwitchedOn) { return TutorialProgressionData::HasLearnt(eTutorial::STORY_3) && areSwitchedOn; }

// A copy of the product as an offer sells it, until `end` (0: no end).
Ptr<StoreDataItem> OnOffer(const Ptr<StoreDataItem>& product, const std::string& tag, std::int64_t start,
                           std::int64_t end) {
    Ptr<StoreDataItem> item = Clone(product);
    StoreDataManager::BindPrices(*item);
    item->m_OfferTag = tag;
    item->m_eItemTimerType = end > 0 ? eItemTimerType::VISIBILITY : eItemTimerType::NONE;
    item->m_StartTime = 0, item->m_EndTime = end;
    if (item->m_PurchaseLimitCount < 0) {
        item->m_PurchaseLimitCount = 1;
        item->m_PurchaseLimitDurationHrs = -1;
        item->m_PurchaseLimitId = start;
    }
    if (const StoreDataManager* store = StoreDataManager::Instance) store->BindChoices(*item);
    for (Ptr<StoreDataItem>& choice : item->m_Choices) choice = OnOffer(choice, tag, start, end);
    return item;
}

// `record` describes the offer's latest run; null if it has never run.
std::vector<Ptr<StoreDataItem>> AllProductsOf(const IngameOfferItem& offer, const ActiveIngameOfferItem* record) {
    std::vector<Ptr<StoreDataItem>> items;
    const std::int64_t start = record ? record->triggeredTimeInSecs : 0;
    const std::int64_t end = record && offer.m_DurationHrs > 0 ? record->EndTime() : 0;
    for (const Ptr<StoreDataItem>& product : offer.m_lstStoreDataItem)
        items.push_back(OnOffer(product, offer.Tag(), start, end));
    return items;
}

// Empty if one of the products isn't for sale.
std::vector<Ptr<StoreDataItem>> ProductsOf(const ActiveIngameOfferItem& record) {
    std::vector<Ptr<StoreDataItem>> items = AllProductsOf(*record.offeritem, &record);
    if (record.isPuchased)  // a bought subscription stays while it gives rewards
        std::erase_if(items,
                      [](auto& item) { return item->GetState().m_subscriptionState == eSubscriptionState::INACTIVE; });
    const bool isForSale = std::ranges::all_of(items, [](auto& item) { return item->GetItemValid(); });
    return isForSale ? items : std::vector<Ptr<StoreDataItem>>();
}

Ptr<DailyOfferItem> TodaysOffer(std::int64_t now) {
    return OfferWarehouse::Instance().m_DailyOfferCollection->GetOfferOf(
        WeekDays(OfferDay::ShiftedTime(now).DayOfWeek()));
}

Ptr<StoreDataItem> OnOfferToday(const DailyOfferItem& offer, std::int64_t now) {
    return OnOffer(offer.m_StoreDataItem, "daily", OfferDay::IdOf(now), now + OfferDay::SecondsLeft(now));
}

}  // namespace

Ptr<StoreDataItem> OfferManager::GetDailyOffer() const {
    if (!OffersAreOn(GameSwitches::Now().m_DailyOffers)) return nullptr;
    std::int64_t now = GameClock::Seconds();
    Ptr<DailyOfferItem> offer = TodaysOffer(now);
    if (!offer || StoreRecords::Instance->m_OfferData->m_dailyOfferPurchaseDate == OfferDay::IdOf(now)) return nullptr;
    Ptr<StoreDataItem> item = OnOfferToday(*offer, now);
    return item->GetItemValid() ? item : nullptr;
}

std::vector<Ptr<StoreDataItem>> OfferManager::GetOffers() const {
    std::vector<Ptr<StoreDataItem>> offers;
    if (Ptr<StoreDataItem> daily = GetDailyOffer()) offers.push_back(daily);
    if (!OffersAreOn(GameSwitches::Now().m_IngameOffers)) return offers;
    for (const auto* record : StoreRecords::Instance->m_OfferData->GetAllActiveIngameOffer(GameClock::Seconds())) {
        std::vector<Ptr<StoreDataItem>> products = ProductsOf(*record);
        if (products.size() == 1) offers.push_back(products.front());
    }
    return offers;
}

std::vector<Ptr<StoreDataItem>> OfferManager::GetOffersForNews() const {
    std::vector<Ptr<StoreDataItem>> offers;
    Ptr<DailyOfferItem> today = TodaysOffer(GameClock::Seconds());
    if (today && today->m_showInNewsFeed)
        if (Ptr<StoreDataItem> daily = GetDailyOffer()) offers.push_back(daily);
    const ActiveIngameOfferItem* starter = RunningOffer(eIngameOfferPlacement::FTUE_END);
    std::vector<Ptr<StoreDataItem>> products = starter ? ProductsOf(*starter) : std::vector<Ptr<StoreDataItem>>();
    if (products.size() != 1) return offers;
    const std::string& banner = starter->offeritem->m_ImageUrl;
    if (!banner.empty()) products.front()->m_Icon = banner;
    offers.push_back(products.front());
    return offers;
}

const ActiveIngameOfferItem* OfferManager::RunningOffer(eIngameOfferPlacement placement) const {
    if (!OffersAreOn(GameSwitches::Now().m_IngameOffers)) return nullptr;
    for (const auto* record : StoreRecords::Instance->m_OfferData->GetAllActiveIngameOffer(GameClock::Seconds()))
        if (record->offeritem->m_OfferPlacement == placement && !record->isPuchased) return record;
    return nullptr;
}

Ptr<StoreDataItem> OfferManager::FindProduct(std::string_view productId) const {
    for (const Ptr<StoreDataItem>& offer : GetOffers())
        if (offer->GetItemMatch(productId)) return offer;
    return nullptr;
}

Ptr<StoreDataItem> OfferManager::FindInChoices(std::string_view productId) const {
    if (!OffersAreOn(GameSwitches::Now().m_IngameOffers)) return nullptr;
    for (const auto* record : StoreRecords::Instance->m_OfferData->GetAllActiveIngameOffer(GameClock::Seconds())) {
        const std::vector<Ptr<StoreDataItem>> products = ProductsOf(*record);
        if (products.size() < 2) continue;
        for (const Ptr<StoreDataItem>& product : products)
            if (product->GetItemMatch(productId)) return product;
    }
    return nullptr;
}

std::vector<Ptr<StoreDataItem>> OfferManager::GetAllProducts() const {
    std::vector<Ptr<StoreDataItem>> products;
    const OfferWarehouse& warehouse = OfferWarehouse::Instance();
    for (const auto& offer : warehouse.m_DailyOfferCollection->m_StoreDailyOfferItemList)
        products.push_back(OnOfferToday(*offer, GameClock::Seconds()));
    const StoreRecords* records = StoreRecords::Instance;
    for (const auto& offer : warehouse.m_IngameOfferCollection->m_IngameOfferItemList)
        for (auto& product :
             AllProductsOf(*offer, records ? records->m_OfferData->GetActiveIngameOffer(offer->m_OfferId) : nullptr))
            products.push_back(std::move(product));
    return products;
}

namespace {

std::vector<Ptr<IngameOfferItem>> Fitting(eIngameOfferPlacement placement, const IngameOfferCondition& condition,
                                          const OfferRules& rules) {
    StoreRecords::Instance->m_OfferData->CheckForExpieredOffers(rules.customer.now);
    std::vector<Ptr<IngameOfferItem>> fitting;
    for (const Ptr<IngameOfferItem>& offer : OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList)
        if (offer->m_OfferPlacement == placement && rules.Allow(*offer) && rules.Fits(*offer, condition))
            fitting.push_back(offer);
    return fitting;
}

// Begins an offer that has run before, otherwise a new one. In the store, all fitting offers begin.
ActiveIngameOfferItem* BeginOne(const std::vector<Ptr<IngameOfferItem>>& fitting, const OfferRules& rules,
                                bool inStore) {
    OfferSaveData& saved = *StoreRecords::Instance->m_OfferData;
    for (bool isNew : {false, true})
        for (const Ptr<IngameOfferItem>& offer : fitting) {
            ActiveIngameOfferItem* record = saved.GetActiveIngameOffer(offer->m_OfferId);
            if (isNew == bool(record) || (record && record->isOfferActive)) continue;
            if (!record) record = &saved.AddActiveIngameOffers(offer);
            if (!record->Begin(rules.customer.now, rules.session)) continue;
            QVImageUtil::FetchAhead({offer->m_ImageUrl});
            if (!inStore) return record;
        }
    return nullptr;
}

ActiveIngameOfferItem* ChooseOffer(eIngameOfferPlacement placement, const IngameOfferCondition& condition) {
    const bool inStore = placement == eIngameOfferPlacement::STORE;
    const OfferRules rules;
    const auto fitting = Fitting(placement, condition, rules);
    for (const Ptr<IngameOfferItem>& offer : fitting) {
        ActiveIngameOfferItem* record = StoreRecords::Instance->m_OfferData->GetActiveIngameOffer(offer->m_OfferId);
        if (!record || !record->isOfferActive || !rules.MayShowAgain(*record)) continue;
        ++record->triggerCount;
        if (!inStore) return record;
    }
    return BeginOne(fitting, rules, inStore);
}

}  // namespace

bool OfferManager::Begin(eIngameOfferPlacement placement, const IngameOfferCondition& condition) {
    if (!OffersAreOn(GameSwitches::Now().m_IngameOffers)) return false;
    const OfferRules rules;
    auto fitting = Fitting(placement, condition, rules);
    // An offer without a duration exists only while it is shown, so it can't begin unseen.
    std::erase_if(fitting, [](auto& offer) { return offer->m_DurationHrs <= 0; });
    ActiveIngameOfferItem* begun = BeginOne(fitting, rules, false);
    if (!begun) return false;
    begun->triggerCount = 0;
    SaveChanges::Changed(SaveChanges::PROGRESSION);
    return true;
}

bool OfferManager::BeginStarterPack() {
    const bool hasHadOne = std::ranges::any_of(
        OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList,
        [](const Ptr<IngameOfferItem>& offer) {
            const auto* record = StoreRecords::Instance->m_OfferData->GetActiveIngameOffer(offer->m_OfferId);
            return offer->m_OfferPlacement == eIngameOfferPlacement::FTUE_END && record && record->lifeTimeCounter > 0;
        });
    if (!hasHadOne) Begin(eIngameOfferPlacement::FTUE_END);
    return !hasHadOne;  // true even if nothing has begun: an offer without a duration can still be shown
}

bool OfferManager::AttemptOffer(eIngameOfferPlacement placement, const IngameOfferCondition& condition,
                                const std::string& title) {
    bool canShow = PanelMenuStoreEvents::OnStoreAttemptInfoEvent.HasHandlers();
    if (!canShow || !OffersAreOn(GameSwitches::Now().m_IngameOffers)) return false;
    ActiveIngameOfferItem* record = ChooseOffer(placement, condition);
    SaveChanges::Changed(SaveChanges::PROGRESSION);
    if (!record) return false;
    std::vector<Ptr<StoreDataItem>> items = ProductsOf(*record);
    int most = GameSwitches::Now().m_OffersPerSession;
    if (items.empty() || ++IngameOfferCount > most) return false;
    if (items.size() == 2) PanelMenuStoreEvents::OnStoreBundleChoiceEvent(items[0], items[1], title);
    else PanelMenuStoreEvents::OnStoreAttemptInfoEvent(items[0], true, title);
    return true;
}

void OfferManager::OnStoreItemPurchaseSuccess(const StoreDataItem& item, int quantity) {
    OfferSaveData& saved = *StoreRecords::Instance->m_OfferData;
    const std::int64_t now = GameClock::Seconds();
    Ptr<DailyOfferItem> today = item.m_OfferTag == "daily" ? TodaysOffer(now) : nullptr;
    const bool isTodays =
        today && (today->m_StoreDataItem->GetItemMatch(item.m_ItemID) ||
                  std::ranges::count(today->m_StoreDataItem->containerBundleImageList, item.m_ItemID));
    if (isTodays) saved.m_dailyOfferPurchaseDate = OfferDay::IdOf(now);
    for (ActiveIngameOfferItem* record : saved.GetAllActiveIngameOffer(now))
        if (item.m_OfferTag == record->offeritem->Tag()) record->isPuchased = true;
    ProductPurchases::Add(item.m_ItemID, quantity);
}
