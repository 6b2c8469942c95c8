#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(eCurrency, None = -1, Gold, Cash, Mettle, MatchChips, InApp, Respect, Reward, Special, Special2, Max)

// A price, or an amount of money.
struct Currency {
    eCurrency Type = eCurrency::None;
    float Amount = 0;
    FIELDS(Type, Amount)

    Currency() = default;
    Currency(eCurrency type, double amount) : Type(type), Amount(float(amount)) {}
    Currency(int type, double amount) : Currency(eCurrency(type), amount) {}

    bool Valid() const;  // something to pay
    static Currency Default() { return {}; }
    static std::string GetCurrencyStringFromSubtype(int subType1);  // "None" for what is no money
    static int GetCurrencyIntTypeFromStringVal(std::string_view name);
    static std::string GetMaxedString(eCurrency type);  // the key of the text that says it is full
};

// The balances of a wallet.
class Currencies {
public:
    // Those that have a balance, in the order of the service's keys "currency_1" to "currency_7".
    static constexpr eCurrency All[] = {eCurrency::Gold,       eCurrency::Cash,    eCurrency::Mettle,
                                        eCurrency::MatchChips, eCurrency::Respect, eCurrency::Special,
                                        eCurrency::Special2};

    std::int64_t Gold = 0, Cash = 0, Mettle = 0, MatchChips = 0, Respect = 0, Special = 0, Special2 = 0;
    FIELDS(Gold, Cash, Mettle, MatchChips, Respect, Special, Special2)

    std::int64_t* Balance(eCurrency currency);  // null for what has none
    const std::int64_t* Balance(eCurrency currency) const { return const_cast<Currencies*>(this)->Balance(currency); }
    void Clear() { *this = {}; }
};

// What a battle group of an alliance pays: in each currency a price for each map.
struct MapCost {
    eCurrency currency = eCurrency::None;
    std::vector<std::int64_t> cost;
    FIELDS(currency, cost)
};
class MapCosting {
public:
    int index = -1;
    std::vector<MapCost> costing;  // the first row of a currency counts
    FIELDS(index, costing)

    std::vector<Currency> GetCost(int map_index) const;
};
