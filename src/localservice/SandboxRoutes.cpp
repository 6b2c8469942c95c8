// The sandbox store stands in for a platform's store: it offers products and keeps purchases.
#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/Calendar.h"
#include "online/records/SandboxCalls.h"

namespace localservice {
namespace {

struct Sold {
    std::string product, token;
    std::int64_t paid = 0;   // the purchase counts as paid from this time on
    std::int64_t until = 0;  // end of a subscription; 0: the product is no subscription
    bool renews = false;
    FIELDS(product, token, paid, until, renews)
};

Json Product(const std::string& id) {
    static const Json all = Json::Parse(Files::Read(Files::ContentFolder() + "/pelloraInventory.json").Or({})).Or({});
    return id.empty() ? all["purchasableItems"] : all["purchasableItems"][id];
}

std::string Below(const State& state) { return "sandbox/" + state.Mark() + "/"; }
void Keep(State& state, const Sold& sold) { state.store.Put(Below(state) + sold.token, engine::ToJson(sold)); }

// All purchases of the player. Subscriptions that have ended are renewed or deleted first.
std::vector<Sold> All(State& state) {
    std::vector<Sold> all;
    for (auto& [key, document] : state.store.Below(Below(state))) {
        Sold sold = engine::FromJson<Sold>(*document).Or({});
        std::int64_t period = Product(sold.product)["days"].Long(1) * Day;
        bool isOver = sold.until > 0 && sold.until <= state.now();
        if (isOver && sold.renews) sold.until += ((state.now() - sold.until) / period + 1) * period;
        if (isOver) sold.renews ? Keep(state, sold) : state.store.Remove(key);
        if (!isOver || sold.renews) all.push_back(sold);
    }
    return all;
}

PurchaseDetails Told(const State& state, const Sold& sold) {
    return {.orderId = "sandbox." + sold.token,
            .productId = sold.product,
            .purchaseToken = sold.token,
            .isPurchased = sold.paid <= state.now(),
            .isPending = sold.paid > state.now(),
            .expiryTimeMillis = sold.until * 1000};
}

std::vector<SKUDetails> Products(State&, const GetSandboxProducts&) {
    std::vector<SKUDetails> products;
    const Json all = Product("");
    for (auto& [id, product] : all.Members()) {
        std::string price = fmt::format("{:.2f}", product["price"].Double());
        products.push_back({.productId = id,
                            .type = product["@purchaseType"].Text(),
                            .price = price,
                            .priceCurrencyCode = "USD",
                            .priceWithLocalCurrencySymbol = "$" + price});
    }
    return products;
}

std::vector<PurchaseDetails> Purchases(State& state, const GetSandboxPurchases&) {
    std::vector<PurchaseDetails> purchases;
    for (const Sold& sold : All(state)) purchases.push_back(Told(state, sold));
    return purchases;
}

// When the player changes to another subscription, either the remaining money of the old one is converted into days, or
// the day of payment stays.
std::int64_t EndAfterChange(const State& state, const Sold& old, const Json& product, const std::string& rule) {
    double worth = Product(old.product)["price"].Double() / std::max(product["price"].Double(), 0.01);
    bool isShifted = rule == NameOf(QVProrationType::IMMEDIATE_WITH_TIME_PRORATION);
    return isShifted ? state.now() + std::int64_t(double(old.until - state.now()) * worth) : old.until;
}

PurchaseDetails Buy(State& state, const BuyInSandbox& call) {
    const Json product = Product(call.product_id);
    if (!product) throw Refusal{-150001, "E_NO_PRODUCT", "there is no such product"};
    std::vector<Sold> all = All(state);
    if (std::ranges::count(all, call.product_id, &Sold::product))
        throw Refusal{-150002, "E_OWNED", "it is his already, or not consumed yet"};
    int number = state.store.Get("sandbox.next").Int(1);
    state.store.Put("sandbox.next", number + 1);
    Sold sold{.product = call.product_id,
              .token = std::to_string(number),
              .paid = state.now() + std::clamp<std::int64_t>(call.seconds_late, 0, Day)};
    if (product["@purchaseType"].Text() == "Subscription")
        sold.until = state.now() + product["days"].Long(1) * Day, sold.renews = true;
    if (auto old = std::ranges::find(all, call.instead_of, &Sold::product); old != all.end() && sold.renews) {
        sold.until = EndAfterChange(state, *old, product, call.rule);
        state.store.Remove(Below(state) + old->token);
    }
    Keep(state, sold);
    return Told(state, sold);
}

Json Consume(State& state, const ConsumeInSandbox& call) {
    state.store.Remove(Below(state) + call.token);
    return Ok();
}

Json End(State& state, const EndInSandbox& call) {
    for (Sold sold : All(state))
        if (sold.product == call.product_id) sold.renews = false, Keep(state, sold);
    return Ok();
}

}  // namespace

const std::vector<Route>& SandboxRoutes() {
    static const std::vector<Route> routes{
        On<Products>(), On<Purchases>(), On<Buy>(), On<Consume>(), On<End>(),
    };
    return routes;
}

}  // namespace localservice
