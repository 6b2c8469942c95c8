#pragma once
#include <string>

#include "online/records/QV_Types.h"

struct OBWallet;

// The player's currencies as the service keeps them.
class QV_Wallet {
public:
    std::string userName;
    OrderedMap<std::string, double> currencies{{"QV_currency", 0}};

    double GetValue(const std::string& currency) const;  // 0 for one that it lacks
    void AddNewCurrency(const std::string& currency, double value);
    void CopyFrom(const OBWallet& wallet);                 // currencies that it does not name stay
    static Ptr<QV_Wallet> Create(const OBWallet& wallet);  // none for an empty one
    void ClearAll() const;                                 // asks the service to take everything
};
