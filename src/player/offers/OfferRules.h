#pragma once
#include <cstdint>
#include <string>

#include "player/offers/OfferTypes.h"

class ActiveIngameOfferItem;

// Whether an offer of the moment is for this player, now.
struct OfferRules {
    OfferRules();
    StoreCustomer customer;
    int session = 0;   // how often he has played
    int daysAway = 0;  // before this session

    bool Allow(const IngameOfferItem& offer) const;  // whatever the moment
    bool Fits(const IngameOfferItem& offer, const IngameOfferCondition& condition) const;
    bool MayShowAgain(const ActiveIngameOfferItem& running) const;
};

// How often the player has bought each product, for the offers that follow upon others.
namespace ProductPurchases {
void Add(const std::string& productId, int count);
int Of(const std::string& productId);
}  // namespace ProductPurchases
