#include "screens/items/ItemShop.h"

#include "app/GameManager.h"
#include "economy/ItemInfo.h"
#include "economy/store/StoreDataManager.h"
#include "economy/store/StorePurchase.h"

namespace {

// The cheapest that sells just one of it. Gifts wait in the store.
Ptr<StoreDataItem> ProductOf(const ItemInfo& item) {
    Ptr<StoreDataItem> found;
    GameManager::Instance->MyStoreDataManager().ForEachItem([&](const Ptr<StoreDataItem>& product) {
        ItemInfo sold(*product);
        if (!sold.Equals(item) || sold.Quantity != 1 || product->GetItemCost().Type == eCurrency::Reward) return;
        if (StorePurchase::Check({product}) != StorePurchase::Result::BOUGHT) return;
        if (!found || product->GetTotalCost(1).Amount < found->GetTotalCost(1).Amount) found = product;
    });
    return found;
}

}  // namespace

Currency ItemShop::Price(const ItemInfo& item) {
    Ptr<StoreDataItem> product = ProductOf(item);
    return product ? product->GetTotalCost(1) : Currency();
}

void ItemShop::Buy(const ItemInfo& item, Callback<> bought) {
    StorePurchase::Attempt({ProductOf(item)}, [bought](const StorePurchase& purchase) {
        if (purchase.Bought()) bought();
    });
}
