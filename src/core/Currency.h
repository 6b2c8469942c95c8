#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

// Saves keep the numbers. The names are part of the keys of texts, of the names of icons, and of the balancing's
// values.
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

// How much there is of each currency that players can have.
class Currencies {
public:
    // Every currency but real money and the price of gifts, in the order of the service's keys "currency_1", ...
    static constexpr auto All = [] {
        std::array<eCurrency, std::size_t(eCurrency::Max) - 2> all{};
        std::size_t count = 0;
        for (int currency = 0; currency < int(eCurrency::Max); ++currency)
            if (eCurrency(currency) != eCurrency::InApp && eCurrency(currency) != eCurrency::Reward)
                all[count++] = eCurrency(currency);
        return all;
    }();
    static constexpr bool Has(eCurrency currency) { return std::ranges::find(All, currency) != All.end(); }
    // The first seven currencies have fixed positions in saves and reports. This list holds later ones, of which there
    // are none yet.
    static constexpr std::span<const eCurrency> Newer = std::span(All).subspan(7);

    std::int64_t& operator[](eCurrency currency) { return amounts_.at(std::size_t(currency)); }
    std::int64_t operator[](eCurrency currency) const { return amounts_.at(std::size_t(currency)); }

private:
    std::array<std::int64_t, std::size_t(eCurrency::Max)> amounts_{};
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
