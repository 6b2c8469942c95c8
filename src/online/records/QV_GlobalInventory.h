#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "online/records/QV_Item.h"

// The names and ids of the service's items.
class QV_GlobalInventory {
public:
    static void Add(const std::vector<QV_Item>& items);
    static void Clear() { items_.clear(); }
    static bool IsEmpty() { return items_.empty(); }
    static std::string GetItemID(const std::string& name);
    static std::string GetItemName(const std::string& id);
    // Null for an unknown name or without units.
    static Ptr<QV_Item> CreateItem(const std::string& name, std::int64_t quantity);

private:
    static TextMap items_;
};
