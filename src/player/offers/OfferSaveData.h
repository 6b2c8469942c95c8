#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/OrderedMap.h"
#include "player/offers/OfferTypes.h"

// How an offer of the moment has fared with this player.
class ActiveIngameOfferItem {
public:
    Ptr<IngameOfferItem> offeritem;
    std::int64_t triggeredTimeInSecs = 0;  // when it last began
    int treggeredSessionNo = 0;            // and in which of the player's sessions
    int triggerCount = 0;                  // how often it has shown itself in this one
    bool isPuchased = false;
    bool isOfferActive = false;
    int lifeTimeCounter = 0;        // how often it has begun
    int lifeTimeFrequecyCount = 0;  // how often it could have
    SAVED(triggeredTimeInSecs, treggeredSessionNo, triggerCount, isPuchased, isOfferActive, lifeTimeCounter,
          lifeTimeFrequecyCount)

    std::int64_t EndTime() const;
    bool Begin(std::int64_t now, int session);  // false when its chances are used up, or this is not its turn
};

// The player's offers of the moment, and the day on which he last bought the offer of a day.
class OfferSaveData {
public:
    std::int64_t m_dailyOfferPurchaseDate = 0;  // that day's beginning, in seconds since 1970

    ActiveIngameOfferItem* GetActiveIngameOffer(int offerId) { return m_ActiveIngameOffers.Find(offerId); }
    ActiveIngameOfferItem& AddActiveIngameOffers(const Ptr<IngameOfferItem>& offer);
    std::vector<ActiveIngameOfferItem*> GetAllActiveIngameOffer(std::int64_t secsNow);
    void CheckForExpieredOffers(std::int64_t secsNow);

    std::string Pack() const;
    void Load(std::string_view data);

private:
    OrderedMap<int, ActiveIngameOfferItem> m_ActiveIngameOffers;  // by the offers' ids
};
