#pragma once
#include <vector>

#include "player/offers/OfferTypes.h"

class DailyOfferCollection {
public:
    std::vector<Ptr<DailyOfferItem>> m_StoreDailyOfferItemList;
    FIELDS(m_StoreDailyOfferItemList)
    static constexpr bool MayBeEmpty = true;
    void Init();
    Ptr<DailyOfferItem> GetOfferOf(WeekDays day) const;  // null on days without an offer
};

// Offers that begin at a certain moment of the game, such as the end of an episode.
class IngameOfferCollection {
public:
    std::vector<Ptr<IngameOfferItem>> m_IngameOfferItemList;
    FIELDS(m_IngameOfferItemList)
    static constexpr bool MayBeEmpty = true;
    void Init();
    Ptr<IngameOfferItem> GetIngameOfferItem(int offerId) const;
};
