#pragma once
#include "online/records/QV_Item.h"
#include "online/service/QV_AsyncTopic.h"

// Presents: what others have sent to the player, or the service grants him, lies there until his game takes it.
class QV_AsyncInventory : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncInventory> Instance;

    // Takes all that is there, at once: each is a kept call of its own, so none has to wait minutes for the next look.
    void LoadUserInventory();
    static inline bool (*MayTake)() = [] { return true; };  // not while he plays on another device: that one takes it
    static inline bool (*Knows)(const QV_Item&) = [](const QV_Item&) { return true; };  // else it waits there
    static inline Event<const QV_Item&> OnItemTakenEvent;
    void Taken(const QV_Item& item);  // the service has let it go

    void Created() override { SignedOut(); }

private:
    void SignedOut() override;
    Routine TakeAll();
    void Take(const QV_Item& item);
    bool isDue_ = false;   // something may have come since the list was asked for
    bool isLeft_ = false;  // something lay there while others of its kind were on their way
};
