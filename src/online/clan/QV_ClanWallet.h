#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Event.h"
#include "online/backend/ServiceCall.h"

// What a member has put into the wallet of the alliance, or has taken out, if the amounts are below zero.
struct OBBooking {
    std::string user;
    std::int64_t time = 0;  // seconds since 1970
    Amounts currencies;
    FIELDS(user, time, currencies)
};

// The money of an alliance, by the service's names of the currencies.
class QV_ClanWallet {
public:
    Amounts currencies;
    std::vector<OBBooking> bookings;  // of the last days; empty until the wallet was fetched
    FIELDS(currencies, bookings)

    static inline Event<> OnClanWalletUpdatedEvent;
    void Take(const Amounts& told) {  // currencies that `told` doesn't name keep their amount
        for (auto& [currency, amount] : told) currencies[currency] = amount;
    }
    double GetValue(const std::string& currency) const {
        const double* amount = currencies.Find(currency);
        return amount ? *amount : 0;
    }
};
