#pragma once
#include "online/records/QV_Item.h"
#include "online/service/QV_AsyncTopic.h"

// Presents from other players and from the service. They stay on the service until the player's game takes them.
class QV_AsyncInventory : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncInventory> Instance;

    void LoadUserInventory();
    // False while the player plays on another device.
    static inline bool (*MayTake)() = [] { return true; };
    static inline bool (*Knows)(const QV_Item&) = [](const QV_Item&) { return true; };
    static inline Event<const QV_Item&> OnItemTakenEvent;
    void Taken(const QV_Item& item);

    void Created() override { SignedOut(); }

private:
    void SignedOut() override;
    Routine TakeAll();
    void Take(const QV_Item& item);
    bool isDue_ = false;   // a present may have come since the list was requested
    bool isLeft_ = false;  // an item was skipped, because a call for the same item was under way
};
