#include "player/pricing/PricingItem.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <string>
#include <vector>

#include "core/Currency.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

std::string PriceTable::Get(std::string_view name) const {
    if (const std::string* value = values_.Find(name)) return *value;
    for (const auto& [key, value] : values_)
        if (engine::EqualsIgnoreCase(key, name)) return value;
    return {};
}

void PriceTable::ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
    Json table = node.Copy();
    const std::string text = table.IsText() ? table.Text() : "";
    if (table.IsText()) table = Json::Parse(text).Or({});
    values_.clear();
    if (!table.IsObject() && (!table.IsNull() || !text.empty()))
        Log::Error("Prices", "\"{}\" has no names and values", text);
    for (const auto& [name, value] : table.Members()) values_[name] = value.Text();
}

void PriceTable::WriteTo(engine::JsonWriter& writer) const {
    writer.Begin('{');
    for (const auto& [name, value] : values_) writer.Name(name), writer.Text(value);
    writer.End('}');
}

Currency PricingItem::Cost() const {
    using enum eCurrency;
    std::vector<eCurrency> order{Cash, Gold, InApp, Reward, Respect, Special};
    std::ranges::copy(EnumValues<eCurrency>(), std::back_inserter(order));
    for (eCurrency currency : order)
        if (double price = GetPrice(currency); price > 0) return {currency, price};
    return {};
}

float PricingItem::Discount() const { return ParseFloat(discountAmount); }

double PricingItem::GetPrice(std::string_view currency) const {
    const std::string text(currencies.Get(currency));
    if (text.empty()) return 0;
    static std::set<std::string> told;  // logs each text only once, because the store asks several times a second
    if (!engine::ReadDouble(text) && told.insert(text).second)
        Log::Error("Prices", "{} is no price in {}", text, currency);
    return ParseDouble(text);
}

// Price sheets call real money "IAP".
double PricingItem::GetPrice(eCurrency currency) const {
    return GetPrice(currency == eCurrency::InApp ? "IAP" : NameOf(currency));
}
