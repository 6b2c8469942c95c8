#include "player/offers/OfferCollections.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "core/ShowTypes.h"

void DailyOfferCollection::Init() {
    iCDNZuvioJSON::ReadInto("Offers/daily_offer_data.txt", *this);
    std::erase_if(m_StoreDailyOfferItemList, [](const auto& offer) { return !offer || !offer->m_StoreDataItem; });
}

Ptr<DailyOfferItem> DailyOfferCollection::GetOfferOf(WeekDays day) const {
    auto found = std::ranges::find_if(m_StoreDailyOfferItemList, [day](const auto& it) { return it->m_Day == day; });
    return found == m_StoreDailyOfferItemList.end() ? nullptr : *found;
}

void IngameOfferCollection::Init() {
    iCDNZuvioJSON::ReadInto("Offers/ingame_offer_data.txt", *this);
    std::erase_if(m_IngameOfferItemList, [](const auto& offer) {
        if (offer) std::erase(offer->m_lstStoreDataItem, nullptr);
        return !offer || offer->m_lstStoreDataItem.empty() || offer->m_lstStoreDataItem.size() > 2;
    });
}

Ptr<IngameOfferItem> IngameOfferCollection::GetIngameOfferItem(int offerId) const {
    auto found = std::ranges::find_if(m_IngameOfferItemList, [=](const auto& it) { return it->m_OfferId == offerId; });
    return found == m_IngameOfferItemList.end() ? nullptr : *found;
}
