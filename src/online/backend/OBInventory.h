#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"
#include "online/backend/OBInventoryItem.h"

class OBUser;

// The service's catalogue of items, one for all players.
class OBInventory : public std::enable_shared_from_this<OBInventory> {
public:
    std::vector<Ptr<OBInventoryItem>> items;

    void Refresh(const std::string& status = "", const std::string& tag = "");  // items of that status; empty: all
    static void FetchGlobalItemDetails(const std::string& itemId, const std::string& tag);
    static void FetchMultipleItems(const std::vector<std::string>& itemIds, const std::string& tag);
};

// What one user holds. Entries stay, even with no units, until a list or a clear removes them.
class OBUserInventory : public std::enable_shared_from_this<OBUserInventory> {
public:
    explicit OBUserInventory(Ptr<OBUser> owner) : owner(std::move(owner)) {}
    Ptr<OBUser> owner;
    OrderedMap<std::string, Ptr<OBUserInventoryItem>> items;  // by id

    void Refresh(const std::string& tag);
    void AcquireItem(const std::string& itemId, std::int64_t units, const std::string& tag);
    // A present. The tag is its own: sent again with it, it is given once.
    static void AcquireItem(Ptr<OBUser> forUser, const std::string& itemId, std::int64_t units,
                            const std::string& sender, const std::string& tag);
    void ReleaseItem(const std::string& itemId, std::int64_t units, const std::string& tag);
    void CreditItem(const std::string& itemId, std::int64_t units, const std::string& tag);
    void DebitItem(const std::string& itemId, std::int64_t units, const std::string& tag);
    // To another user: type "user", id {"mode": ..., "id": ...} as text.
    void TransferItem(const std::string& targetType, const std::string& targetId, const std::string& itemId,
                      std::int64_t units, const std::string& tag);
    struct Changes {  // what is not given stays
        std::optional<OBInventoryItem::Texts> attribs, location;
        std::optional<OrderedMap<std::string, std::int64_t>> resources;
    };
    void UpdateItem(Ptr<OBUserInventoryItem> item, const Changes& changes, const std::string& tag);
    void ClearInventory(const std::string& itemIds, const std::string& tag);  // "all", or a list of ids as JSON
    void ClearInventory(const std::vector<std::string>& itemIds, const std::string& tag);  // throws for one not held
};

namespace Events {
struct Inventory {
    static inline Answer<Ptr<OBInventory>, const std::string& /*status*/> OnGlobalInventoryRetrieved;
    static inline Answer<Ptr<OBInventoryItem>> OnGlobalItemDetailsRetrieved;
    static inline Answer<const std::vector<Ptr<OBInventoryItem>>&> OnGlobalItemsRetrieved;
    static inline Answer<Ptr<OBUserInventory>> OnUserInventoryRetrieved;
    static inline Answer<Ptr<OBUserInventory>, Ptr<OBUserInventoryItem>> OnUserInventoryItemAcquired,
        OnUserInventoryItemReleased, OnUserInventoryItemCredited, OnUserInventoryItemDebited;
    static inline Answer<Ptr<OBUserInventoryItem>, const std::string& /*to a*/, const std::string& /*id*/>
        OnUserInventoryItemTransferred;
    static inline Answer<Ptr<OBUserInventoryItem>> OnUserInventoryItemUpdated;
    static inline Answer<Ptr<OBUserInventory>, Ptr<OBUser>, const std::string& /*ids*/> OnUserInventoryClearSuccess;
    static inline Refusal OnGlobalInventoryListFailed, OnGlobalItemDetailsFailed, OnGlobalItemsFailed,
        OnUserInventoryListFailed, OnUserInventoryItemAcquisitionFailed, OnUserInventoryItemReleaseFailed,
        OnUserInventoryItemCreditFailed, OnUserInventoryItemDebitFailed, OnUserInventoryItemTransferFailed,
        OnUserInventoryItemUpdateFailed, OnUserInventoryClearFailed;
};
}  // namespace Events
