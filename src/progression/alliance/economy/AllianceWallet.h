#pragma once
#include <cstdint>
#include <vector>

#include "core/Currency.h"
#include "online/clan/ClanChange.h"
#include "progression/alliance/economy/AllianceParcels.h"

// The treasury of the player's alliance, as the service last told of it. All members fill it, its leaders spend it.
// QV_ClanWallet::OnClanWalletUpdatedEvent tells that it has changed.
class AllianceWallet {
public:
    using Costs = std::vector<Currency>;

    static std::int64_t Balance(eCurrency currency);               // 0 without an alliance
    static std::int64_t Room(eCurrency currency);                  // for gifts; 0: it is full
    static eCurrency GetInsufficientCurrency(const Costs& costs);  // the first that it can't pay; None: it can pay all
    static bool MaySpend();                                        // the player is one of the leaders

    // Buys something that the alliance shares: it pays in the very step in which `purchase` is written, or neither
    // happens. Who spends too much, or may not spend, hears ClanChange::Failed.
    static void AttemptDebit(const Costs& costs, ClanChange purchase);

    AllianceParcels parcels;  // what the player has given and the service hasn't confirmed yet
};
