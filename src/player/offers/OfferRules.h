#pragma once
#include <string>

#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem;

struct OfferRules {
    OfferRules();
    StoreCustomer customer;
    int session = 0;
    int daysAway = 0;  // days since the previous session

    // Whether this player can get the offer now; Fits() tests the occasion.
    bool Allow(const IngameOfferItem& offer) const;
    bool Fits(const IngameOfferItem& offer, const IngameOfferCondition& condition) const;
    bool MayShowAgain(const ActiveIngameOfferItem& running) const;
};

// Counts how often the player has bought each product.
namespace ProductPurchases {
void Add(const std::string& productId, int count);
int Of(const std::string& productId);
}  // namespace ProductPurchases
