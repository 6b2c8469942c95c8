#pragma once
#include <cstdint>

enum class eCurrency : int;
struct WALLET_DATA;

// What the game knows of each currency that the player can have. The keys of its texts end with its name in capitals:
// k_CURRENCY_GOLD.
struct CurrencyKind {
    eCurrency currency;
    const char* source;  // the text key k_SOURCE_..., which says where players get the currency
    const char* icon;    // the name of the small icon has "Small" at its end
    // Values in the balancing file. If one is null, a new player gets nothing, can have 999,999, an alliance can't have
    // any, and gold buys none.
    std::int64_t WALLET_DATA::*initial = nullptr, WALLET_DATA::*limit = nullptr, WALLET_DATA::*treasuryLimit = nullptr;
    std::int64_t WALLET_DATA::*perGold = nullptr;

    static const CurrencyKind* Find(eCurrency currency);  // null if the player can't have any of it, as with real money
    using Value = std::int64_t WALLET_DATA::*CurrencyKind::*;
    static std::int64_t Get(eCurrency currency, Value value, std::int64_t otherwise = 0);
};
