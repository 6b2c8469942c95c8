#include "player/store/StoreDataManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <set>
#include <utility>

#include "config/GameSwitches.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "core/PerRun.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "platform/util/QVImageUtil.h"
#include "player/items/Boosts.h"
#include "player/items/ItemInfo.h"
#include "player/items/Warehouse.h"
#include "player/offers/OfferManager.h"
#include "player/pricing/PricingPlugin.h"
#include "player/store/StoreDataProgression.h"

static void AddBoosts(StoreData& store) {
    for (StoreSection& section : store.m_StoreSectionList)
        for (StoreSectionGroup& group : section.m_StoreSectionGroup)
            for (const Ptr<BoostBase>& boost : Warehouse::All<BoostBase>()) {
                if (boost->m_StoreGroup != group.m_StoreGroupID) continue;
                auto product = Make<StoreDataItem>(eItemCategory::BOOSTS, Number(boost->m_eBoostID), -1);
                product->m_ItemID = boost->Unit().ProductId();
                group.m_StoreDataItemList.push_back(product);
            }
}

static bool IsOfferSwitchedOff(const StoreDataItem& item) {
    if (item.m_OfferTag.empty()) return false;
    return item.m_OfferTag == "daily" ? !GameSwitches::Now().m_DailyOffers : !GameSwitches::Now().m_IngameOffers;
}

static void FetchPictures(const StoreDataItem& item) {
    if (!item.m_StoreItemRef || !item.m_StoreItemRef->IsOnSale() || IsOfferSwitchedOff(item)) return;
    std::vector<std::string> pictures = item.containerBundleBannerImageList;
    pictures.insert(pictures.end(), item.containerBundleImageList.begin(), item.containerBundleImageList.end());
    pictures.push_back(item.m_Icon);
    QVImageUtil::FetchAhead(std::move(pictures));
}

void StoreDataManager::Initialize() {
    m_StoreData = {};
    m_StoreData.Load();
    if (m_StoreData.m_WithBoosts) AddBoosts(m_StoreData);
    ForEachItem([this](const Ptr<StoreDataItem>& item) {
        BindPrices(*item);
        BindChoices(*item);
    });
    for (StoreSection& section : m_StoreData.m_StoreSectionList)
        for (StoreSectionGroup& group : section.m_StoreSectionGroup)
            StableSort(group.m_StoreDataItemList, {}, [](const Ptr<StoreDataItem>& item) {
                return item->m_StoreItemRef ? item->m_StoreItemRef->itemOrder : std::numeric_limits<int>::max();
            });
    ForEachProduct([](const Ptr<StoreDataItem>& item) { FetchPictures(*item); });
    m_DisableSlashedPricing = GameSwitches::Now().m_DisableSlashedPricing;
}

void StoreDataManager::BindChoices(StoreDataItem& item) const {
    item.m_Choices.clear();
    if (item.m_ItemCategory != eItemCategory::CONTAINER_OFFER) return;
    const std::vector<std::string> ids = std::exchange(item.containerBundleImageList, {});
    std::vector<std::string> banners = std::exchange(item.containerBundleBannerImageList, {});
    banners.resize(ids.size());
    for (std::size_t i = 0; i < ids.size(); ++i) {
        Ptr<StoreDataItem> product = GetStoreDataItem(ids[i]);
        if (!product || product->IsContainer()) continue;
        item.m_Choices.push_back(product);
        item.containerBundleImageList.push_back(ids[i]);
        item.containerBundleBannerImageList.push_back(banners[i]);
    }
}

void StoreDataManager::ForEachItem(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const {
    for (const StoreSection& section : m_StoreData.m_StoreSectionList)
        for (const StoreSectionGroup& group : section.m_StoreSectionGroup)
            for (const Ptr<StoreDataItem>& item : group.m_StoreDataItemList) visit(item);
}

void StoreDataManager::ForEachProduct(const std::function<void(const Ptr<StoreDataItem>&)>& visit) const {
    ForEachItem(visit);
    for (const Ptr<StoreDataItem>& product : OfferManager::Instance().GetAllProducts()) visit(product);
}

void StoreDataManager::ValidateData(StoreDataProgression& purchases) const {
    ForEachItem([&](const Ptr<StoreDataItem>& item) {
        if (item->m_PurchaseLimitCount == -1) purchases.ResetPurchaseCount(item->m_ItemID);
    });
}

namespace {

// A product's settings in the price sheet: fields in a fixed order, such as "-1;YES;PRICE_DISCOUNT;...".
class ParameterText {
public:
    ParameterText(const StoreDataItem& item, const std::string& text) : item_(item), fields_(Split(text, ';')) {}

    // An empty or missing field leaves the value as it is, and so does one that can't be read.
    template <class T>
    void Read(std::size_t place, T& value) const {
        if (place >= fields_.size()) return;
        std::string text = Trim(fields_[place]);
        if (text.empty()) return;
        if constexpr (std::is_same_v<T, std::string>) value = text;
        else if constexpr (std::is_same_v<T, bool>) value = text.find("YES") != text.npos;
        else if constexpr (std::is_enum_v<T>) {
            if (const auto* member = EnumTableOf(value).Find(std::string_view(text))) value = T(member->value);
            else Complain(text);
        } else {
            std::optional<std::int64_t> number = engine::ReadLong(text);
            if (number && std::in_range<T>(*number)) value = T(*number);
            else Complain(text);
        }
    }
    // An empty field sets the value to `none`.
    template <class T>
    void Read(std::size_t place, T& value, const T& none) const {
        if (place < fields_.size() && Trim(fields_[place]).empty()) value = none;
        else Read(place, value);
    }
    template <class T>
    void Read(std::size_t place, std::vector<T>& list) const {
        if (place >= fields_.size() || Trim(fields_[place]).empty()) return;
        std::vector<T> read;
        for (const std::string& name : Split(fields_[place], ',')) {
            if (Trim(name).empty()) continue;
            const auto* member = EnumTableOf(T{}).Find(std::string_view(Trim(name)));
            if (!member) return Complain(name);
            read.push_back(T(member->value));
        }
        list = std::move(read);
    }

private:
    // Logs each text only once, because screens often read the prices of offers again.
    void Complain(const std::string& text) const {
        static PerRun<std::set<std::pair<std::string, std::string>>> told;
        if (told.emplace(item_.m_ItemID, text).second)
            Log::Error("Store", "prices of {}: \"{}\" is not understood", item_.m_ItemID, text);
    }
    const StoreDataItem& item_;
    std::vector<std::string> fields_;
};

}  // namespace

// The price from the boost's catalogue row. Null if the price sheet doesn't allow that.
static Ptr<PricingItem> PriceOfBoost(const StoreDataItem& item) {
    const PricingItemCollection* sheet = PricingPlugin::Instance().Sheet();
    if (!sheet || !sheet->withBoosts || item.m_ItemCategory != eItemCategory::BOOSTS) return {};
    Ptr<BoostBase> boost = BoostCollection::GetBoostByKey(eBoostID(item.m_subType1));
    if (!boost || !boost->m_Price.Valid() || boost->Unit().ProductId() != item.m_ItemID) return {};
    auto price = Make<PricingItem>();
    price->isOnSell = true;
    price->quantity = 1;
    price->itemOrder = std::numeric_limits<int>::max();
    price->currencies.Set(std::string(NameOf(boost->m_Price.Type)), NumberText(boost->m_Price.Amount));
    return price;
}

// A product without a price isn't for sale.
void StoreDataManager::BindPrices(StoreDataItem& item) {
    item.m_StoreItemRef = PricingPlugin::Instance().GetItem(item.m_ItemID);
    if (!item.m_StoreItemRef) item.m_StoreItemRef = PriceOfBoost(item);
    SetParam1Parameters(item);
    SetParam2Parameters(item);
}

void StoreDataManager::SetParam1Parameters(StoreDataItem& item) {
    if (!item.m_StoreItemRef) return;
    std::string extra = item.m_StoreItemRef->Extra_1();
    if (extra.empty()) return;
    ParameterText text(item, extra);
    text.Read(0, item.m_ReleaseTime);
    text.Read(1, item.m_IsFeatured, false);
    text.Read(2, item.m_eItemTimerType);
    text.Read(3, item.m_StartTime, std::int64_t(-1));
    text.Read(4, item.m_EndTime, std::int64_t(-1));
    text.Read(5, item.m_QtyBonus, -1);
    text.Read(6, item.m_CustomTag, {});
    text.Read(7, item.m_PurchaseLimitCount, -1);
    text.Read(8, item.m_PurchaseEligibleMinXpLevel, -1);
    text.Read(9, item.m_PurchaseEligibleMaxXpLevel, -1);
    text.Read(10, item.m_IsAvailableOnAds, false);
    text.Read(11, item.m_PurchaseLimitId, std::int64_t(-1));
    text.Read(12, item.m_incrementalPriceGroup);
    text.Read(13, item.m_PurchaseLimitDurationHrs, -1);
    text.Read(14, item.m_forceDisplay_minXP);
}

void StoreDataManager::SetParam2Parameters(StoreDataItem& item) {
    if (!item.m_StoreItemRef || item.m_StoreItemRef->Extra_2() == "-1") return;
    ParameterText text(item, item.m_StoreItemRef->Extra_2());
    text.Read(0, item.m_playerSpenderType);
    text.Read(1, item.m_spendingMin);
    text.Read(2, item.m_spendingMax);
    text.Read(3, item.m_InstallDaysMin);
    text.Read(4, item.m_InstallDaysMax);
    text.Read(5, item.m_dayOfWeek);
    text.Read(6, item.m_charRarity);
    text.Read(7, item.m_charColor);
    text.Read(8, item.m_charRank);
    text.Read(9, item.countryTierList);
    text.Read(10, item.m_NewsFeedID);
    text.Read(11, item.m_VARDO_IsOfferItem);
    text.Read(12, item.m_VARDO_KeepInStore);
}

Ptr<StoreDataItem> StoreDataManager::GetStoreDataItem(std::string_view id) const {
    Ptr<StoreDataItem> found;
    ForEachItem([&](const auto& item) {
        if (!found && item->GetItemMatch(id)) found = item;
    });
    return found;
}

Ptr<StoreDataItem> StoreDataManager::GetStoreDataItem(const ItemInfo& info) const {
    Ptr<StoreDataItem> found;
    bool valid = false;
    ForEachItem([&](const auto& item) {
        // As an ItemInfo, because that corrects the item's second number from the item's own catalogue.
        ItemInfo sold(*item);
        if (valid || sold.Item != info.Item || sold.Subtype1 != info.Subtype1 || sold.Subtype2 != info.Subtype2) return;
        // If this product isn't for sale now, another one may sell the same item.
        valid = item->GetItemValid() && item->GetState(StoreCustomer::Now()).unitsLeft != 0;
        if (valid || !found) found = item;
    });
    return found;
}

bool StoreDataManager::GetStoreDataItemValid(const ItemInfo& info) const {
    Ptr<StoreDataItem> item = GetStoreDataItem(info);
    return item && item->GetItemValid();
}

Ptr<StoreDataItem> StoreDataManager::SearchStoreDataItem(std::string_view productId) const {
    if (Ptr<StoreDataItem> item = GetStoreDataItem(productId)) return item;
    return OfferManager::Instance().FindProduct(productId);
}

// A running offer comes first, because it replaces the same product in the store.
Ptr<StoreDataItem> StoreDataManager::GetBoughtItem(std::string_view productId) const {
    const OfferManager& offers = OfferManager::Instance();
    if (Ptr<StoreDataItem> offer = offers.FindProduct(productId)) return offer;
    if (Ptr<StoreDataItem> choice = offers.FindInChoices(productId)) return choice;
    if (Ptr<StoreDataItem> item = GetStoreDataItem(productId)) return item;
    for (const Ptr<StoreDataItem>& product : offers.GetAllProducts())
        if (product->GetItemMatch(productId)) return product;
    return nullptr;
}

const StoreSection* StoreDataManager::GetStoreSectionData(int section) const {
    const auto& all = m_StoreData.m_StoreSectionList;
    return section >= 0 && section < int(all.size()) ? &all[std::size_t(section)] : nullptr;
}

// Products in a container don't get a tile of their own as well.
static void LeaveOutChoices(std::vector<Ptr<StoreDataItem>>& items) {
    std::vector<Ptr<StoreDataItem>> choices;
    for (const Ptr<StoreDataItem>& item : items)
        if (!item->m_Choices.empty() && item->GetItemValid())
            choices.insert(choices.end(), item->m_Choices.begin(), item->m_Choices.end());
    std::erase_if(items, [&](const auto& item) { return std::ranges::count(choices, item) > 0; });
}

std::vector<StoreSectionGroup> StoreDataManager::GetStoreSectionGroups(int index, eStoreDisplay display) const {
    const StoreSection* section = GetStoreSectionData(index);
    if (!section) return {};
    if (index == 0) {
        StoreSectionGroup featured;
        for (const StoreSection& other : m_StoreData.m_StoreSectionList)
            for (const StoreSectionGroup& group : other.m_StoreSectionGroup)
                for (const Ptr<StoreDataItem>& item : group.m_StoreDataItemList)
                    if (other.ValidDisplay(display) && item->m_IsFeatured) featured.m_StoreDataItemList.push_back(item);
        return {featured};
    }
    std::vector<StoreSectionGroup> groups = section->m_StoreSectionGroup;
    for (StoreSectionGroup& group : groups) LeaveOutChoices(group.m_StoreDataItemList);
    if (index != GetStoreSectionOffer()) return groups;
    if (groups.empty()) groups.emplace_back();
    auto& first = groups.front().m_StoreDataItemList;
    std::vector<Ptr<StoreDataItem>> offers = OfferManager::Instance().GetOffers();
    for (StoreSectionGroup& group : groups)
        std::erase_if(group.m_StoreDataItemList, [&](const Ptr<StoreDataItem>& item) {
            return std::ranges::any_of(offers, [&](const auto& offer) { return offer->GetItemMatch(item->m_ItemID); });
        });
    // The offers come first, because most of them end soon.
    first.insert(first.begin(), offers.begin(), offers.end());
    return groups;
}

namespace {

template <class Test>
int FindSection(const StoreData& store, eStoreDisplay* display, Test test) {
    for (std::size_t i = 0; i < store.m_StoreSectionList.size(); ++i)
        for (const StoreSectionGroup& group : store.m_StoreSectionList[i].m_StoreSectionGroup)
            if (std::ranges::any_of(group.m_StoreDataItemList, test)) {
                if (display) *display = store.m_StoreSectionList[i].m_StoreSectionDisplay;
                return int(i);
            }
    if (display) *display = eStoreDisplay::NONE;
    return -1;
}

}  // namespace

int StoreDataManager::GetStoreSection(std::string_view productID, eStoreDisplay* display) const {
    int section = FindSection(m_StoreData, display,
                              [=](const Ptr<StoreDataItem>& item) { return item->GetItemMatch(productID); });
    if (section >= 0 || !OfferManager::Instance().FindProduct(productID)) return section;
    // Selects both kinds of products, because some offers cost real money, and others the game's own.
    if (display) *display = eStoreDisplay::ALL;
    return GetStoreSectionOffer();
}

int StoreDataManager::GetStoreSectionOffer() const {
    const auto& all = m_StoreData.m_StoreSectionList;
    auto found = std::ranges::find(all, true, &StoreSection::m_StoreSectionOffer);
    return found == all.end() ? 1 : int(found - all.begin());
}

bool StoreDataManager::GetStoreSectionValid(int index, eStoreDisplay display) const {
    const StoreSection* section = GetStoreSectionData(index);
    if (!section || (index > 0 && !section->ValidDisplay(display))) return false;
    StoreCustomer customer = StoreCustomer::Now();
    for (const StoreSectionGroup& group : GetStoreSectionGroups(index, display))
        for (const Ptr<StoreDataItem>& item : group.m_StoreDataItemList)
            if (item->GetItemValid(index == 0, customer)) return true;
    return false;
}

int StoreDataManager::GetStoreSectionDefault(eStoreDisplay display) const {
    int count = int(m_StoreData.m_StoreSectionList.size());
    for (int i = 0; i < count; ++i)
        if (m_StoreData.m_StoreSectionList[std::size_t(i)].m_StoreSectionDefault && GetStoreSectionValid(i, display))
            return i;
    for (int i = 1; i < count; ++i)
        if (GetStoreSectionValid(i, display)) return i;
    return count > 1 ? 1 : 0;
}

static constexpr const char* SeenOffers = "SeenOffers";

// Contains the hour in which the offer ends, so that a repeated offer is new again. Empty without a timer.
static std::string OfferName(const StoreDataItem& item, const StoreCustomer& customer) {
    std::int64_t left = item.GetState(customer).secondsLeft;
    return left > 0 ? fmt::format("{}@{}", item.m_ItemID, (customer.now + left + 1800) / 3600) : "";
}

std::vector<Ptr<StoreDataItem>> StoreDataManager::ShownIn(int section, const StoreCustomer& customer) const {
    std::vector<Ptr<StoreDataItem>> shown;
    for (const StoreSectionGroup& group : GetStoreSectionGroups(section))
        for (const Ptr<StoreDataItem>& item : group.m_StoreDataItemList)
            if (item->GetItemValid(section == 0, customer)) shown.push_back(item);
    return shown;
}

int StoreDataManager::GetStoreSectionBadge(int section, bool giftsOnly) const {
    StoreCustomer customer = StoreCustomer::Now();
    auto seen = Split(Settings::GetText(SeenOffers), ' ');
    auto featured = section > 0 ? ShownIn(0, customer) : std::vector<Ptr<StoreDataItem>>();
    return int(std::ranges::count_if(ShownIn(section, customer), [&](auto& item) {
        if (std::ranges::count(featured, item)) return false;
        if (giftsOnly) return item->IsWaitingGift(customer);
        std::string offer = OfferName(*item, customer);
        return item->IsWaitingGift(customer) || (!offer.empty() && !std::ranges::count(seen, offer));
    }));
}

void StoreDataManager::SeeStoreSection(int section) const {
    StoreCustomer customer = StoreCustomer::Now();
    auto seen = Split(Settings::GetText(SeenOffers), ' ');
    std::erase_if(
        seen, [now = customer.now / 3600](auto& offer) { return ParseLong(offer.substr(offer.find('@') + 1)) < now; });
    for (const Ptr<StoreDataItem>& item : ShownIn(section, customer))
        if (std::string offer = OfferName(*item, customer); !offer.empty() && !std::ranges::count(seen, offer))
            seen.push_back(offer);
    Settings::SetText(SeenOffers, engine::Join(seen, " "));
}

std::vector<Ptr<StoreDataItem>> StoreDataManager::GetAllStoreDataItemVARDO() const {
    std::vector<Ptr<StoreDataItem>> offers;
    ForEachItem([&](const auto& item) {
        if (item->IsAdvertised() && item->GetItemValid() && item->GetState().unitsLeft != 0) offers.push_back(item);
    });
    return offers;
}

Ptr<StoreDataItem> StoreDataManager::GetStoreDataItemVARDO() const {
    auto offers = GetAllStoreDataItemVARDO();
    return offers.empty() ? nullptr : offers.front();
}

bool StoreDataManager::IsValidStoreNewsFeed(int id) const {
    bool valid = false;
    ForEachItem([&](const auto& item) {
        bool shown = !item->m_VARDO_IsOfferItem || item->m_VARDO_IsOfferItemVisible;
        valid |= id > 0 && item->m_NewsFeedID == id && shown && item->GetItemValid() &&
                 item->GetState().m_bIsPurschaseEnabled;
    });
    return valid;
}
