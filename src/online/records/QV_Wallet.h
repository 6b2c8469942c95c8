#pragma once
#include "online/backend/ServiceCall.h"

// What a player has of each currency, according to the service.
class QV_Wallet {
public:
    std::string userName;
    Amounts currencies;
    FIELDS_SOME(currencies)

    double GetValue(const std::string& currency) const;  // 0 for an unknown currency
    void AddNewCurrency(const std::string& currency, double value);
    void CopyFrom(const QV_Wallet& now);  // currencies that `now` doesn't name keep their amount
};
