#pragma once
#include <string>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "online/backend/ServiceCall.h"

// The service's copy of the player's balances. This machine's are the ones that count, and the copy follows them.
class ServerWallet : public engine::Tracked {
public:
    ServerWallet();                                // from now on it gives new accounts their starting money
    void Follow(const Currencies& balances);       // first what must go, then what is added
    static std::string KeyOf(eCurrency currency);  // "currency_1" for gold
};
