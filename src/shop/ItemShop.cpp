/*
 * Finds the store product that sells a wanted item and buys it on the spot. Product walks the
 * whole store, and Price, Most and Buy each start that walk anew, so their answers can differ if
 * the store changes between two calls. The payment itself is left to StorePurchase.
 */
#include "shop/ItemShop.h"

#include <algorithm>

#include "player/items/ItemFamily.h"
#include "player/items/ItemInfo.h"
#include "player/store/StoreDataManager.h"
#include "shop/FilmProducts.h"
#include "shop/StorePurchase.h"

namespace {

// An item that belongs to a family matches by its Thing alone. Other items must pass the full
// Equals.
bool Sells(const StoreDataItem& product, const ItemInfo& item) {
    ItemInfo sold(product);
    return ItemFamily::Of(item.Item) ? Thing(sold) == Thing(item) : sold.Equals(item);
}

}  // namespace

// Finds the cheapest product that sells exactly one unit. Products for cash come first, then those for gold, and
// free products don't count.
Ptr<StoreDataItem> ItemShop::Product(const ItemInfo& item, int count) {
    Ptr<StoreDataItem> found;
    auto price = [count](const StoreDataItem& product) {
        Currency cost = product.GetTotalCost(count);
        // Pairs compare the rank first, so 100 in cash (0, 100) beats 5 in gold (1, 5).
        return std::pair(cost.Type == eCurrency::Cash ? 0 : cost.Type == eCurrency::Gold ? 1 : 2, cost.Amount);
    };
    StoreDataManager::Instance->ForEachItem([&](const Ptr<StoreDataItem>& product) {
        if (!Sells(*product, item) || product->GetQuantity() != 1) return;
        if (product->GetItemCost().Type == eCurrency::Reward) return;
        // Check buys nothing here; BOUGHT means that no obstacle was found for this count.
        if (StorePurchase::Check({product, count}) != StorePurchase::Result::BOUGHT) return;
        if (!found || price(*product) < price(*found)) found = product;
    });
    return found;
}

Currency ItemShop::Price(const ItemInfo& item, int count) {
    Ptr<StoreDataItem> product = Product(item, count);
    return product ? product->GetTotalCost(count) : Currency();
}

int ItemShop::Most(const ItemInfo& item) {
    Ptr<StoreDataItem> product = Product(item, 1);
    // What the player already holds isn't subtracted from QuantityMax; RepairPlan does that
    // itself.
    return product ? std::min(product->GetMostAtOnce(StoreCustomer::Now()), item.QuantityMax) : 0;
}

Ptr<StoreDataItem> ItemShop::ForAFilm(const ItemInfo& item) {
    Ptr<StoreDataItem> found;
    StoreDataManager::Instance->ForEachItem([&](const Ptr<StoreDataItem>& product) {
        if (!found && product->m_IsAvailableOnAds && Sells(*product, item) && GetItemAdAvailable(*product))
            found = product;
    });
    return found;
}

void ItemShop::Buy(const ItemInfo& item, Callback<> bought, int count) {
    // If no product is found, Attempt gets a null item and fails, so `bought` isn't called.
    StorePurchase::Attempt({Product(item, count), count}, [bought](const StorePurchase& purchase) {
        if (purchase.Bought()) bought();
    });
}
