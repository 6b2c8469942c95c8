#include "online/service/QV_AsyncInventory.h"

#include "core/GameClock.h"
#include "online/backend/OBException.h"
#include "online/backend/OBInventory.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/records/QV_UserInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;
using Backend = QV_ServerLayer;

// ---- Asking ----

static bool MayAsk() { return S::IsLoginCreated() && S::Instance->isPlayerValid(); }
static OBUserInventory& Held() {
    Backend::InitInventory(S::Instance->currentPlayerUser);
    return *Backend::OBUserInventory_;
}

void QV_AsyncInventory::LoadGlobalInventory(Tag tag) {
    if (!MayAsk() || !InitialCheck(tag)) return;
    Backend::InitInventory(PlayerUser());
    Backend::OBGlobalInventory->Refresh("", tag);
}
void QV_AsyncInventory::LoadUserInventory(Tag tag) {
    constexpr int Patience = 5;  // seconds until another load may start beside a silent one
    if (!MayAsk() || GameClock::Seconds() - loadingSince_ <= Patience || !InitialCheck(tag)) return;
    loadingSince_ = GameClock::Seconds();
    Held().Refresh(tag);
}
void QV_AsyncInventory::DebitUserInventory(Ptr<QV_Item> item, Tag tag) {
    if (!MayAsk() || !item || item->quantity <= 0) return;
    Ptr<QV_Item> held = userInv_->GetItem(item->name);
    if (held && held->quantity >= item->quantity && InitialCheck(tag)) Held().DebitItem(item->id, item->quantity, tag);
}
void QV_AsyncInventory::TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Tag tag) {
    if (MayAsk() && item && item->quantity > 0 && InitialCheck(tag)) Held().AcquireItem(item->id, item->quantity, tag);
}
void QV_AsyncInventory::TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Ptr<QV_User> toUser, Tag tag) {
    if (MayAsk() && item && item->quantity > 0 && toUser && InitialCheck(tag))
        OBUserInventory::AcquireItem(toUser->GetOBUser(), item->id, item->quantity, Player()->ShownName(), tag);
}

// ---- Answers ----

bool QV_AsyncInventory::Copy(const Ptr<OBUserInventory>& inventory) {
    if (!inventory || !Player() || !Player()->IsMatched(inventory->owner->id)) return false;
    userInv_->CopyFrom(*inventory);
    return true;
}

void QV_AsyncInventory::Created() {
    SignedOut();
    using Events::Inventory;
    Inventory::OnGlobalInventoryRetrieved.Add(this, [this](Ptr<OBInventory> inventory, Text, Tag tag) {
        globalInv_->CopyFrom(*inventory);
        if (userInv_->IsEmpty()) loadingSince_ = 0, LoadUserInventory(tag);
        OnSuccess(tag);
        OnGlobalInventroySuccessEvent(globalInv_, tag);
    });
    Inventory::OnUserInventoryRetrieved.Add(this, [this](Ptr<OBUserInventory> inventory, Tag tag) {
        loadingSince_ = 0;
        Copy(inventory);
        OnSuccess(tag);
        OnUserInventroySuccessEvent(userInv_, tag);
        OnUserInventoryUpdated(userInv_, tag);
    });
    auto booked = [this](auto& told) {
        return [this, &told](Ptr<OBUserInventory> inventory, Ptr<OBUserInventoryItem> item, Tag tag) {
            bool players = Copy(inventory);
            OnSuccess(tag);
            told(players ? userInv_ : nullptr, QV_UserInventory::Create(*item), tag);
            if (players) OnUserInventoryUpdated(userInv_, tag);
        };
    };
    Inventory::OnUserInventoryItemAcquired.Add(this, booked(OnUserInventoryCreditedEvent));
    Inventory::OnUserInventoryItemDebited.Add(this, booked(OnUserInventoryDebitedEvent));
    Inventory::OnUserInventoryItemUpdated.Add(this, [this](Ptr<OBUserInventoryItem> item, Tag tag) {
        userInv_->CopyFrom(*item);
        OnSuccess(tag);
        OnUpdateUserItemSuccessEvent(userInv_, QV_UserInventory::Create(*item), tag);
    });
    Inventory::OnUserInventoryClearSuccess.Add(this,
                                               [this](Ptr<OBUserInventory> inventory, Ptr<OBUser>, Text, Tag tag) {
                                                   Copy(inventory);
                                                   OnSuccess(tag);
                                                   OnUserInventoryItemsClearedEvent(userInv_, tag);
                                                   OnUserInventoryUpdated(userInv_, tag);
                                               });
    Inventory::OnUserInventoryListFailed.Add(this, [this](const OBException&, Tag) { loadingSince_ = 0; });
    Forward(Inventory::OnGlobalInventoryListFailed, OnGlobalInventroyFailureEvent);
    Forward(Inventory::OnUserInventoryListFailed, OnUserInventroyFailureEvent);
    Forward(Inventory::OnUserInventoryItemAcquisitionFailed, OnUserInventroyCreditFailureEvent);
    Forward(Inventory::OnUserInventoryItemDebitFailed, OnUserInventroyDebitFailureEvent);
    Forward(Inventory::OnUserInventoryItemUpdateFailed, OnUpdateUserItemFailureEvent);
    Forward(Inventory::OnUserInventoryClearFailed, OnUserInventoryItemsClearFailureEvent);
}

void QV_AsyncInventory::SignedOut() {
    globalInv_ = Make<QV_GlobalInventory>(), userInv_ = Make<QV_UserInventory>();
    loadingSince_ = 0;
    Backend::ClearInventory();
}
void QV_AsyncInventory::BrokenOff(const OBException& error, const QV_Route&) {
    if (error.path.starts_with("inventory/")) loadingSince_ = 0;
}
