#include "online/frontend/AsyncUserInventory.h"

#include "app/GameManager.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;
constexpr const char *CustomData = "ITEMCUSTOMDATA", *GiftTag = "GIFTING_ITEM_TAG";

AsyncUserInventory::AsyncUserInventory() {
    auto relay = [this](auto& done, auto& failed, eInventoryAPI api) {
        done.Add(this, [api](Ptr<QV_UserInventory> inventory, Ptr<QV_Item> item, S::Tag) {
            AsyncMessageManager::AsyncUserInventoryEvent(api, true, inventory, item);
        });
        failed.Add(this, [api](int, S::Text, S::Tag) {
            AsyncMessageManager::AsyncUserInventoryEvent(api, false, nullptr, nullptr);
        });
    };
    relay(S::OnUserInventoryCreditedEvent, S::OnUserInventroyCreditFailureEvent, eInventoryAPI::UserItemCredited);
    relay(S::OnUserInventoryDebitedEvent, S::OnUserInventroyDebitFailureEvent, eInventoryAPI::UserItemDebited);
    relay(S::OnUpdateUserItemSuccessEvent, S::OnUpdateUserItemFailureEvent, eInventoryAPI::UserItemDataUpdated);
    auto failure = [](eInventoryAPI api) {
        return [api](int, S::Text, S::Tag) {
            AsyncMessageManager::AsyncUserInventoryEvent(api, false, nullptr, nullptr);
            if (GameManager::Instance) GameManager::Instance->OnInitializationCompleted(false);  // it plays without
        };
    };
    S::OnGlobalInventroyFailureEvent.Add(this, failure(eInventoryAPI::GlobalInventoryFetched));
    S::OnUserInventroyFailureEvent.Add(this, failure(eInventoryAPI::UserInventoryFetched));
    S::OnUserInventoryUpdated.Add(this, &AsyncUserInventory::OnUserInventoryUpdated);
}

void AsyncUserInventory::TransferItemGlobalToUserInventory(const std::string& itemName, int quantity,
                                                           const std::string& tag) {
    if (auto item = QV_GlobalInventory::CreateItem(itemName, quantity); item && S::Instance)
        S::Instance->TransferItemGlobalToUserInventory(item, tag);
}
void AsyncUserInventory::DebitUserInventory(const std::string& itemName, int quantity, const std::string& tag) {
    if (auto item = QV_GlobalInventory::CreateItem(itemName, quantity); item && S::Instance)
        S::Instance->DebitUserInventory(item, tag);
}
bool AsyncUserInventory::IsItemInInventory(const std::string& itemName) const {
    return S::Instance && S::Instance->UserInventory() && S::Instance->UserInventory()->GetItem(itemName);
}
void AsyncUserInventory::UpdateUserItem(const std::string& itemName, const std::string& customData) {
    if (!IsItemInInventory(itemName)) return;
    Ptr<QV_Item> item = S::Instance->UserInventory()->GetItem(itemName);
    const std::string* known = item->attributes.Find(CustomData);
    if (!known || *known != customData) S::Instance->UpdateUserInventoryItem(item, {{CustomData, customData}}, callTag);
}

// What others sent or the service granted is taken out one item at a time: each debit brings the next update.
void AsyncUserInventory::OnUserInventoryUpdated(Ptr<QV_UserInventory> inventory, const std::string& tag) {
    if (tag.find(GiftTag) != tag.npos || !GameManager::Instance) return;
    for (auto& item : inventory->items)
        if (item->quantity > 0) {
            S::Instance->DebitUserInventory(item, "");
            break;
        }
    GameManager::Instance->OnInitializationCompleted(false);
}
