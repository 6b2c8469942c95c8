#pragma once
#include "online/backend/ServiceCall.h"

// What a player owns of each currency, as the service keeps it.
class QV_Wallet {
public:
    std::string userName;
    Amounts currencies;
    FIELDS_SOME(currencies)

    double GetValue(const std::string& currency) const;  // 0 for one that it doesn't have
    void AddNewCurrency(const std::string& currency, double value);
    void CopyFrom(const QV_Wallet& now);  // currencies that it does not name stay
};
