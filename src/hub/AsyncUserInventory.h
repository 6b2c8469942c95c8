#pragma once
#include "engine/base/Event.h"

class QV_Item;

// What others have sent to the player goes into his inbox.
class AsyncUserInventory : public engine::Tracked {
public:
    AsyncUserInventory();
    ~AsyncUserInventory() { ExpireMark(); }

private:
    static void OnTaken(const QV_Item& item);
};
