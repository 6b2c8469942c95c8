#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class OBUserInventory;
class QV_Item;
struct OBUserInventoryItem;

// The service's items that the player holds.
class QV_UserInventory {
public:
    std::string userName;
    List<QV_Item> items;
    std::int64_t lastTimestamp = 0;  // of the last whole copy

    bool IsEmpty() const { return items.empty(); }
    void CopyFrom(const OBUserInventory& inventory);
    Ptr<QV_Item> AddItem(const OBUserInventoryItem& item);  // changes the entry of that id, or adds one
    void CopyFrom(const OBUserInventoryItem& item);         // an unknown id changes nothing
    Ptr<QV_Item> GetItem(const std::string& name) const;
    Ptr<QV_Item> CreateItem(const std::string& name, std::int64_t quantity) const;  // none when there are fewer
    static Ptr<QV_Item> Create(const OBUserInventoryItem& item);
    void ClearInventory() const;  // asks the service to take everything
    void Clear() { *this = {}; }
};
