#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Event.h"
#include "online/backend/ServiceCall.h"

// What a member put into the wallet of his alliance; below zero: took out for it.
struct OBBooking {
    std::string user;
    std::int64_t time = 0;  // seconds since 1970
    Amounts currencies;
    FIELDS(user, time, currencies)
};

// What an alliance owns together, by the service's name of the currency. It changes at the service alone.
class QV_ClanWallet {
public:
    Amounts currencies;
    std::vector<OBBooking> bookings;  // of the last days, once the wallet was fetched
    FIELDS(currencies, bookings)

    static inline Event<> OnClanWalletUpdatedEvent;  // that of the player's alliance, whoever has changed it
    // The answer to a call about that alliance, which may be the player's no longer.
    static void Follow(const std::string& clanId, const QV_ClanWallet& now);
    void Take(const Amounts& told);                       // a currency that they don't name keeps its amount
    double GetValue(const std::string& currency) const {  // 0 for one that it doesn't have
        const double* amount = currencies.Find(currency);
        return amount ? *amount : 0;
    }
};
