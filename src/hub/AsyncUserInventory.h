#pragma once
#include "engine/base/Event.h"

class QV_Item;

// Puts items that were sent to the player into the inbox.
class AsyncUserInventory : public engine::Tracked {
public:
    AsyncUserInventory();
    ~AsyncUserInventory() { ExpireMark(); }

private:
    static void OnTaken(const QV_Item& item);
};
