#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/PerRun.h"
#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem;

// Daily offers, and in-game offers, which begin at a certain moment of the game.
class OfferManager {
public:
    static OfferManager& Instance();

    // Shows an offer that fits this moment, and returns whether it did. This uses up one of the offer's chances, so
    // call it only when the player may see it. At the placement STORE, all fitting offers begin and nothing is shown.
    bool AttemptOffer(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {},
                      const std::string& title = {});

    // Begins an offer that fits this moment without showing it. Returns whether an offer has begun.
    bool Begin(eIngameOfferPlacement placement, const IngameOfferCondition& condition = {});
    bool BeginStarterPack();  // begins the offer that follows the tutorial; each player gets it once

    // Offers with a choice of two products aren't included.
    std::vector<Ptr<StoreDataItem>> GetOffers() const;
    std::vector<Ptr<StoreDataItem>> GetOffersForNews() const;
    Ptr<StoreDataItem> GetDailyOffer() const;  // null if there is no offer today, or if the player has bought it
    // Null if no offer runs, or if the player has bought it.
    const ActiveIngameOfferItem* RunningOffer(eIngameOfferPlacement placement) const;
    Ptr<StoreDataItem> FindProduct(std::string_view productId) const;
    Ptr<StoreDataItem> FindInChoices(std::string_view productId) const;
    // The products of all offers, even of those that don't run. The player may still wait for a product that is already
    // paid.
    std::vector<Ptr<StoreDataItem>> GetAllProducts() const;

    void OnStoreItemPurchaseSuccess(const StoreDataItem& item, int quantity);

private:
    PerRun<int> IngameOfferCount = 0;
};
