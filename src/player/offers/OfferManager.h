#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/PerRun.h"
#include "engine/base/Dates.h"
#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem;

// Daily offers, and in-game offers, which begin at a certain moment of the game. Screens report such moments, and this
// class decides whether an offer fits.
class OfferManager {
public:
    static OfferManager& Instance();

    // Shows an offer that fits this moment, and returns whether it did. This uses up one of the offer's chances, so
    // call it only when the player may see it. At the placement STORE nothing is shown: all fitting offers begin.
    bool AttemptOffer(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {},
                      const std::string& title = {});

    // Begins an offer that fits this moment without showing it. While it runs, the store lists it, unless it is a
    // choice of two products. Returns whether an offer has begun.
    bool Begin(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {});
    bool BeginStarterPack();  // like `Begin`, for the offer after the tutorial; each player gets it once

    // All current offers with their prices, ends and tags. The daily offer comes first. Offers with a choice of two
    // products aren't included.
    std::vector<Ptr<StoreDataItem>> GetOffers() const;
    std::vector<Ptr<StoreDataItem>> GetOffersForNews() const;  // offers with a banner on the home screen
    Ptr<StoreDataItem> GetDailyOffer() const;  // null if there is none, or if the player has bought it today
    // The running offer that belongs to this moment of the game. Null if there is none, or if the player has bought it.
    const ActiveIngameOfferItem* RunningOffer(eIngameOfferPlacement placement) const;
    Ptr<StoreDataItem> FindProduct(std::string_view productId) const;
    Ptr<StoreDataItem> FindInChoices(std::string_view productId) const;  // in running offers with a choice of products
    // The products of all offers, even of those that don't run or are switched off. The player may still wait for a
    // product that is already paid.
    std::vector<Ptr<StoreDataItem>> GetAllProducts() const;

    // Call it after a purchase. An offer is sold only once, and another offer may follow it. A product from the daily
    // offer of an earlier day doesn't use up today's.
    void OnStoreItemPurchaseSuccess(const StoreDataItem& item, int quantity);

    // The day of a daily offer begins at 06:00 UTC.
    static engine::DateTime ShiftedTime(std::int64_t now);
    static std::int64_t SecondsLeftOfDay(std::int64_t now);

private:
    PerRun<int> IngameOfferCount = 0;  // in-game offers shown in this session
};
