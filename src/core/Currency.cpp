#include "core/Currency.h"

#include <algorithm>

namespace {

bool HasBalance(eCurrency currency) { return std::ranges::count(Currencies::All, currency); }

}  // namespace

bool Currency::Valid() const { return Type != eCurrency::None && Amount >= 1 && Amount < 2147483648.0f; }

std::string Currency::GetCurrencyStringFromSubtype(int subType1) {
    auto currency = eCurrency(subType1);
    return std::string(HasBalance(currency) ? NameOf(currency) : "None");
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

static_assert(std::size(Currencies::All) == engine::fields::names<Currencies>.size(),
              "each currency of Currencies::All needs a balance in FIELDS, in the same order");
std::int64_t* Currencies::Balance(eCurrency currency) {
    std::int64_t* balance = nullptr;
    const eCurrency* kind = All;
    engine::ForEachField(*this, [&](std::string_view, std::int64_t& amount) {
        if (*kind++ == currency) balance = &amount;
    });
    return balance;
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
