#pragma once
#include <string>

#include "core/Currency.h"
#include "engine/base/Event.h"
#include "online/backend/ServiceCall.h"

// The service's copy of the player's balances. The balances on this machine are the true ones.
class ServerWallet : public engine::Tracked {
public:
    ServerWallet();  // makes new accounts get their starting money
    void Follow(const Currencies& balances);
    static std::string KeyOf(eCurrency currency);  // "currency_1" for gold
};
