#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class OBInventory;
class QV_Item;
struct OBInventoryItem;

// The names of the service's items and their ids, one list for the program. A name keeps the id that it had first.
class QV_GlobalInventory {
public:
    QV_GlobalInventory() { items.clear(); }
    void CopyFrom(const OBInventory& inventory);
    void AddItem(const OBInventoryItem& item);
    int Count() const { return int(items.size()); }
    void Clear() { items.clear(); }

    static std::string GetItemID(const std::string& name);
    static std::string GetItemName(const std::string& id);
    static Ptr<QV_Item> CreateItem(const std::string& name, std::int64_t quantity);  // none for an unknown name

private:
    static TextMap items;
};
