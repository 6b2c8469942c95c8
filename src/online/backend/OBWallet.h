#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"

namespace engine {
class Json;
}
class OBUser;

// A user's currencies as the service last told them. It is a part of its user: whoever holds the one holds the other.
struct OBWallet {
    explicit OBWallet(OBUser& owner) : owner(owner) {}
    OBUser& owner;
    OrderedMap<std::string, double> currencies;

    double Get(const std::string& currency) const { return currencies.at(currency); }
    void Refresh(const std::string& tag);
    void Credit(const OrderedMap<std::string, double>& amounts, const std::string& tag);
    void Debit(const OrderedMap<std::string, double>& amounts, const std::string& tag);
    void Update(const engine::Json& wallet);  // amounts that it does not name stay
};

namespace Events {
struct Wallet {
    static inline Answer<Ptr<OBWallet>> OnWalletUpdated, OnWalletDebitSuccess, OnWalletCreditSuccess;
    static inline Refusal OnWalletUpdateFailed, OnWalletDebitFailed, OnWalletCreditFailed;
};
}  // namespace Events
