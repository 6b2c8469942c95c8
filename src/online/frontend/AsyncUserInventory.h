#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Item;
class QV_UserInventory;

// The player's items on the service, by their names. When they have arrived at the start, the start is complete.
class AsyncUserInventory : public engine::Tracked {
public:
    AsyncUserInventory();
    ~AsyncUserInventory() { ExpireMark(); }

    // Nothing happens for a name that the catalogue lacks.
    void TransferItemGlobalToUserInventory(const std::string& itemName, int quantity, const std::string& tag = callTag);
    void DebitUserInventory(const std::string& itemName, int quantity, const std::string& tag = callTag);
    bool IsItemInInventory(const std::string& itemName) const;
    void UpdateUserItem(const std::string& itemName, const std::string& customData);
    static inline const std::string callTag = "AsyncUserInventory";

private:
    void OnUserInventoryUpdated(Ptr<QV_UserInventory> inventory, const std::string& tag);
    void OnTaken(const QV_Item& item, const std::string& tag);
};
