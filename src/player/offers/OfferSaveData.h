#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem {
public:
    int offerId = 0;
    Ptr<IngameOfferItem> offeritem;
    std::int64_t triggeredTimeInSecs = 0;  // seconds since 1970 at which the offer's latest run began
    int treggeredSessionNo = 0;
    int triggerCount = 0;  // how often the offer was shown in this session
    bool isPuchased = false;
    bool isOfferActive = false;
    int lifeTimeCounter = 0;
    int lifeTimeFrequecyCount = 0;  // how often the offer has had a chance to begin
    FIELDS_SOME(offerId, triggeredTimeInSecs, treggeredSessionNo, triggerCount, isPuchased, isOfferActive,
                lifeTimeCounter, lifeTimeFrequecyCount)

    std::int64_t EndTime() const;
    // `now` is in seconds since 1970. Returns false if the offer doesn't begin this time.
    bool Begin(std::int64_t now, int session);
};

class OfferSaveData {
public:
    // The day on which the player last bought a daily offer, as `OfferDay::IdOf` names it.
    std::int64_t m_dailyOfferPurchaseDate = 0;

    ActiveIngameOfferItem* GetActiveIngameOffer(int offerId) { return m_ActiveIngameOffers.Find(offerId); }
    ActiveIngameOfferItem& AddActiveIngameOffers(const Ptr<IngameOfferItem>& offer);
    std::vector<ActiveIngameOfferItem*> GetAllActiveIngameOffer(std::int64_t secsNow);
    void CheckForExpieredOffers(std::int64_t secsNow);

    std::string Pack() const;
    void Load(std::string_view data);

private:
    OrderedMap<int, ActiveIngameOfferItem> m_ActiveIngameOffers;
};
