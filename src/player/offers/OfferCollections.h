#pragma once
#include <vector>

#include "player/offers/OfferTypes.h"

// One offer a weekday.
class DailyOfferCollection {
public:
    std::vector<Ptr<DailyOfferItem>> m_StoreDailyOfferItemList;
    FIELDS(m_StoreDailyOfferItemList)
    static constexpr bool MayBeEmpty = true;
    void Init();
    Ptr<DailyOfferItem> GetOfferOf(WeekDays day) const;  // none on days without one
};

// All offers of the moment.
class IngameOfferCollection {
public:
    std::vector<Ptr<IngameOfferItem>> m_IngameOfferItemList;
    FIELDS(m_IngameOfferItemList)
    static constexpr bool MayBeEmpty = true;
    void Init();
    Ptr<IngameOfferItem> GetIngameOfferItem(int offerId) const;
};
