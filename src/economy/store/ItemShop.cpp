#include "economy/store/ItemShop.h"

#include <algorithm>

#include "economy/ItemInfo.h"
#include "economy/store/FilmProducts.h"
#include "economy/store/StoreDataManager.h"
#include "economy/store/StorePurchase.h"

// The cheapest that sells just one of it. Gifts wait in the store.
Ptr<StoreDataItem> ItemShop::Product(const ItemInfo& item, int count) {
    Ptr<StoreDataItem> found;
    StoreDataManager::Instance->ForEachItem([&](const Ptr<StoreDataItem>& product) {
        ItemInfo sold(*product);
        if (!sold.Equals(item) || sold.Quantity != 1 || product->GetItemCost().Type == eCurrency::Reward) return;
        if (StorePurchase::Check({product, count}) != StorePurchase::Result::BOUGHT) return;
        if (!found || product->GetTotalCost(count).Amount < found->GetTotalCost(count).Amount) found = product;
    });
    return found;
}

Currency ItemShop::Price(const ItemInfo& item, int count) {
    Ptr<StoreDataItem> product = Product(item, count);
    return product ? product->GetTotalCost(count) : Currency();
}

int ItemShop::Most(const ItemInfo& item) {
    Ptr<StoreDataItem> product = Product(item, 1);
    return product ? std::min(product->GetMostAtOnce(StoreCustomer::Now()), item.QuantityMax) : 0;
}

Ptr<StoreDataItem> ItemShop::ForAFilm(const ItemInfo& item) {
    Ptr<StoreDataItem> found;
    StoreDataManager::Instance->ForEachItem([&](const Ptr<StoreDataItem>& product) {
        if (!found && product->m_IsAvailableOnAds && ItemInfo(*product).Equals(item) && GetItemAdAvailable(*product))
            found = product;
    });
    return found;
}

void ItemShop::Buy(const ItemInfo& item, Callback<> bought, int count) {
    StorePurchase::Attempt({Product(item, count), count}, [bought](const StorePurchase& purchase) {
        if (purchase.Bought()) bought();
    });
}
