#pragma once
#include <string>

#include "online/backend/OBBooking.h"
#include "online/records/QV_Types.h"

// What an alliance owns together, by the service's name of the currency.
class QV_ClanWallet {
public:
    OrderedMap<std::string, double> currencies;
    std::vector<OBBooking> bookings;  // of the last days, once the wallet was fetched
    double GetValue(const std::string& currency) const {  // 0 for one that it lacks
        const double* amount = currencies.Find(currency);
        return amount ? *amount : 0;
    }
};
