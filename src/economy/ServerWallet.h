#pragma once
#include <string>

#include "economy/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

// The service's copy of the player's balances. This machine's are the ones that count, and the copy follows them.
class ServerWallet : public engine::Tracked {
public:
    ServerWallet();  // from now on it gives new accounts their starting money
    void Follow(const Currencies& balances);
    void Change(eCurrency currency, int delta, const std::string& tag);
    static std::string KeyOf(eCurrency currency);  // "currency_1" for gold

private:
    using Amounts = OrderedMap<std::string, double>;
    Amounts debits_, credits_;  // still to be sent; first what must go, then what is added

    void GiveStart();
    void OnDebited(const std::string& tag);
    void OnCredited(const std::string& tag);
};
