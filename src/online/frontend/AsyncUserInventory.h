#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Item;
class QV_UserInventory;

// Takes out what others have sent to the player. When his items have arrived at the start, the start is complete.
class AsyncUserInventory : public engine::Tracked {
public:
    AsyncUserInventory();
    ~AsyncUserInventory() { ExpireMark(); }

private:
    void OnUserInventoryUpdated(Ptr<QV_UserInventory> inventory, const std::string& tag);
    void OnTaken(const QV_Item& item, const std::string& tag);
};
