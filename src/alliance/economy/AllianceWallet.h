#pragma once
#include <cstdint>
#include <vector>

#include "alliance/economy/AllianceParcels.h"
#include "core/Currency.h"
#include "core/OneARun.h"
#include "online/clan/ClanChange.h"

// The treasury of the player's alliance, as the service last reported it. The object exists without an alliance, too,
// for gifts that are still on their way.
class AllianceWallet : public OneARun<AllianceWallet> {
public:
    using Costs = std::vector<Currency>;

    static std::int64_t Balance(eCurrency currency);  // 0 without an alliance
    static std::int64_t Room(eCurrency currency);     // free space for gifts of this currency
    // The first currency of which the treasury has too little; None: it can pay all.
    static eCurrency GetInsufficientCurrency(const Costs& costs);
    static bool MaySpend();

    // Buys something for the alliance. The payment and `purchase` are written in a single step. If the player's role
    // doesn't allow it, or if money is missing, the outcome is ClanChange::Failed.
    static void AttemptDebit(const Costs& costs, ClanChange purchase);

    AllianceParcels parcels;
};
