#include "core/Currency.h"

#include <algorithm>

bool Currency::Valid() const { return Type != eCurrency::None && Amount >= 1 && Amount < 2147483648.0f; }

std::string Currency::GetCurrencyStringFromSubtype(int subType1) {
    auto currency = eCurrency(subType1);
    return std::string(Currencies::Has(currency) ? NameOf(currency) : "None");
}

int Currency::GetCurrencyIntTypeFromStringVal(std::string_view name) {
    for (eCurrency currency : Currencies::All)
        if (NameOf(currency) == name) return Number(currency);
    return -1;
}

std::string Currency::GetMaxedString(eCurrency type) {
    bool other = type == eCurrency::Gold || type == eCurrency::MatchChips;
    return other ? "k_POP_CURRENCY_MAX_ALT" : "k_POP_CURRENCY_MAX";
}

std::vector<Currency> MapCosting::GetCost(int map_index) const {
    std::vector<Currency> prices;
    for (int currency = 0; currency < Number(eCurrency::Max); ++currency) {
        auto row = std::ranges::find(costing, eCurrency(currency), &MapCost::currency);
        if (row != costing.end() && map_index >= 0 && std::size_t(map_index) < row->cost.size())
            prices.emplace_back(currency, row->cost[std::size_t(map_index)]);
    }
    return prices;
}
