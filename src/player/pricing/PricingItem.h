#pragma once
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

enum class eCurrency : int;
struct Currency;
namespace engine {
struct JsonNode;
class JsonReader;
class JsonWriter;
}  // namespace engine

// Texts by name. In a price sheet they are an object, or one packed into a text. Names are found whatever their case.
class PriceTable {
public:
    std::string Get(std::string_view name) const;  // empty without it
    void Set(const std::string& name, std::string value) { values_[name] = std::move(value); }

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void WriteTo(engine::JsonWriter& writer) const;

private:
    OrderedMap<std::string, std::string> values_;
};

// What the price sheet says of one product. The members have the names of the sheet's keys.
class PricingItem {
public:
    std::string discountAmount;  // in percent
    bool isOnSell = false, isDiscounted = false;
    int quantity = 0;   // what one pack holds
    int itemOrder = 0;  // in its group
    PriceTable currencies, extras;
    FIELDS(discountAmount, isOnSell, isDiscounted, quantity, itemOrder, currencies, extras)

    bool IsOnSale() const { return isOnSell; }
    bool IsOnDiscount() const { return isDiscounted; }
    Currency Cost() const;                             // in the first currency that has a price; none without one
    float Discount() const;                            // in percent; 0 when it is no number
    double GetPrice(std::string_view currency) const;  // "CASH", "GOLD", "IAP"; 0 without one
    double GetPrice(eCurrency currency) const;
    int GetPrice_Int(eCurrency currency) const { return int(GetPrice(currency)); }
    std::string GetExtra(std::string_view name) const { return extras.Get(name); }
    std::string Extra_1() const { return GetExtra("Extra_1"); }
    std::string Extra_2() const { return GetExtra("Extra_2"); }
};
