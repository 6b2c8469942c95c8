#pragma once
#include <cstdint>

#include "online/service/QV_AsyncTopic.h"

class OBUserInventory;
class QV_GlobalInventory;
class QV_Item;
class QV_User;
class QV_UserInventory;

// The service's items: all that there are, and those that the player holds.
class QV_AsyncInventory : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncInventory> Instance;

    void LoadGlobalInventory(Tag tag);
    void LoadUserInventory(Tag tag);
    void DebitUserInventory(Ptr<QV_Item> item, Tag tag);
    void TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Tag tag);                       // to the player
    void TransferItemGlobalToUserInventory(Ptr<QV_Item> item, Ptr<QV_User> toUser, Tag tag);  // as his present
    Ptr<QV_GlobalInventory> GlobalInventory() const { return globalInv_; }
    Ptr<QV_UserInventory> UserInventory() const { return userInv_; }

    static inline SuccessEvent<Ptr<QV_GlobalInventory>> OnGlobalInventroySuccessEvent;
    static inline SuccessEvent<Ptr<QV_UserInventory>> OnUserInventroySuccessEvent, OnUserInventoryItemsClearedEvent,
        OnUserInventoryUpdated;  // the last one after each change
    static inline SuccessEvent<Ptr<QV_UserInventory>, Ptr<QV_Item>> OnUserInventoryCreditedEvent,
        OnUserInventoryDebitedEvent, OnUpdateUserItemSuccessEvent;
    static inline FailureEvent OnGlobalInventroyFailureEvent, OnUserInventroyFailureEvent,
        OnUserInventroyCreditFailureEvent, OnUserInventroyDebitFailureEvent, OnUpdateUserItemFailureEvent,
        OnUserInventoryItemsClearFailureEvent;

    void Created() override;

private:
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    bool Copy(const Ptr<OBUserInventory>& inventory);  // false for another user's

    Ptr<QV_GlobalInventory> globalInv_;
    Ptr<QV_UserInventory> userInv_;
    std::int64_t loadingSince_ = 0;
};
