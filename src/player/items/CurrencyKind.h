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
    // Values in the balancing file: what a new player has (null: nothing), the most that a player can have (null:
    // 999,999), the most that a treasury can hold (null: it takes none), and how much one piece of gold buys (null:
    // none).
    std::int64_t WALLET_DATA::*initial = nullptr, WALLET_DATA::*limit = nullptr, WALLET_DATA::*treasuryLimit = nullptr;
    std::int64_t WALLET_DATA::*perGold = nullptr;

    static const CurrencyKind* Find(eCurrency currency);  // null if the player can't have any of it, as with real money
    using Value = std::int64_t WALLET_DATA::*CurrencyKind::*;
    static std::int64_t Get(eCurrency currency, Value value, std::int64_t otherwise = 0);
};
