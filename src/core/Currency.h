#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(eCurrency, None = -1, Gold, Cash, Mettle, MatchChips, InApp, Respect, Reward, Special, Special2, Max)

struct Currency {
    eCurrency Type = eCurrency::None;
    float Amount = 0;
    FIELDS(Type, Amount)

    Currency() = default;
    Currency(eCurrency type, double amount) : Type(type), Amount(float(amount)) {}
    Currency(int type, double amount) : Currency(eCurrency(type), amount) {}

    bool Valid() const;  // needs a type, and an amount from 1 to the largest int
    static Currency Default() { return {}; }
    // Returns "None" for a type that isn't in `Currencies::All`.
    static std::string GetCurrencyStringFromSubtype(int subType1);
    static int GetCurrencyIntTypeFromStringVal(std::string_view name);
    // Localisation key of the message that the player's wallet is full.
    static std::string GetMaxedString(eCurrency type);
};

class Currencies {
public:
    // In the order of the service's keys "currency_1" to "currency_7".
    static constexpr eCurrency All[] = {eCurrency::Gold,       eCurrency::Cash,    eCurrency::Mettle,
                                        eCurrency::MatchChips, eCurrency::Respect, eCurrency::Special,
                                        eCurrency::Special2};
    // The first seven currencies have fixed positions in saves and reports. This list holds later ones, of which there
    // are none yet.
    static constexpr std::span<const eCurrency> Newer = std::span(All).subspan(7);

    std::int64_t Gold = 0, Cash = 0, Mettle = 0, MatchChips = 0, Respect = 0, Special = 0, Special2 = 0;
    FIELDS(Gold, Cash, Mettle, MatchChips, Respect, Special, Special2)

    std::int64_t* Balance(eCurrency currency);  // null for a type that isn't in `All`
    const std::int64_t* Balance(eCurrency currency) const { return const_cast<Currencies*>(this)->Balance(currency); }
    void Clear() { *this = {}; }
};

// The price of each map for a battle group of an alliance, in one currency.
struct MapCost {
    eCurrency currency = eCurrency::None;
    std::vector<std::int64_t> cost;
    FIELDS(currency, cost)
};
class MapCosting {
public:
    int index = -1;
    std::vector<MapCost> costing;  // if a currency occurs twice, its first entry counts
    FIELDS(index, costing)

    std::vector<Currency> GetCost(int map_index) const;
};
