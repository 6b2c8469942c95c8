#pragma once
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/JsonForward.h"
#include "engine/base/OrderedMap.h"

enum class eCurrency : int;
struct Currency;

// Texts that are found by name. Capital and small letters count as the same.
class PriceTable {
public:
    std::string Get(std::string_view name) const;  // empty if the table lacks the name
    void Set(const std::string& name, std::string value) { values_[name] = std::move(value); }

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void WriteTo(engine::JsonWriter& writer) const;

private:
    OrderedMap<std::string, std::string> values_;
};

class PricingItem {
public:
    std::string discountAmount;  // in percent
    bool isOnSell = false, isDiscounted = false;
    int quantity = 0;   // units in one pack
    int itemOrder = 0;  // position of the product in its group
    PriceTable currencies, extras;
    FIELDS(discountAmount, isOnSell, isDiscounted, quantity, itemOrder, currencies, extras)

    bool IsOnSale() const { return isOnSell; }
    bool IsOnDiscount() const { return isDiscounted; }
    Currency Cost() const;   // price in the first currency that has one; without a price, the type is None
    float Discount() const;  // in percent; 0 if it can't be read
    // `currency` is a name such as "CASH" or "IAP". Returns 0 if the product has no such price.
    double GetPrice(std::string_view currency) const;
    double GetPrice(eCurrency currency) const;
    int GetPrice_Int(eCurrency currency) const { return int(GetPrice(currency)); }
    std::string GetExtra(std::string_view name) const { return extras.Get(name); }
    std::string Extra_1() const { return GetExtra("Extra_1"); }
    std::string Extra_2() const { return GetExtra("Extra_2"); }
};
