#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/PerRun.h"
#include "engine/base/Dates.h"
#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem;

// Offers of the day and of the moment. Screens tell it what has just happened; it decides whether an offer fits.
class OfferManager {
public:
    static OfferManager& Instance();

    // Shows the offer that fits this moment, if there is one: true when it does. This uses up a chance of the offer, so
    // ask only when the player may see it. At the placement STORE nothing shows itself: what fits begins there.
    bool AttemptOffer(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {},
                      const std::string& title = {});

    // What fits this moment begins, though the player may see it only later: until then it stands in the store. True
    // when something has begun.
    bool Begin(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {});
    bool BeginStarterPack();  // likewise, that for who has learnt the game; he gets one only

    // What is on offer now, with its prices, its end and its tag. That of the day comes first; a choice of two is not
    // among them.
    std::vector<Ptr<StoreDataItem>> GetOffers() const;
    std::vector<Ptr<StoreDataItem>> GetOffersForNews() const;  // those that have a banner on the home screen
    Ptr<StoreDataItem> GetDailyOffer() const;                  // none when the player has bought it today
    const ActiveIngameOfferItem* RunningOffer(eIngameOfferPlacement placement) const;  // not bought yet; null: none
    Ptr<StoreDataItem> FindProduct(std::string_view productId) const;
    Ptr<StoreDataItem> FindInChoices(std::string_view productId) const;  // among those that run
    // Of all offers, whether or not they run or are switched on: who has paid for one may still wait for it.
    std::vector<Ptr<StoreDataItem>> GetAllProducts() const;

    // A purchase has succeeded: an offer is sold once, and another one may follow it. That of an earlier day leaves
    // today's as it is.
    void OnStoreItemPurchaseSuccess(const StoreDataItem& item, int quantity);

    // An offer's day begins at 06:00 universal time.
    static engine::DateTime ShiftedTime(std::int64_t now);
    static std::int64_t SecondsLeftOfDay(std::int64_t now);

private:
    PerRun<int> IngameOfferCount = 0;  // that have shown themselves in this session
};
