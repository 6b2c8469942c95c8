#include "online/service/QV_AsyncInventory.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ItemCalls.h"
#include "online/service/KeptCalls.h"

void QV_AsyncInventory::LoadUserInventory() {
    if (!MayTake()) return;
    isDue_ = true;
    if (!IsRoutineRunning("take")) StartRoutine("take", TakeAll());
}
void QV_AsyncInventory::SignedOut() {
    StopRoutine("take"), CancelCall("again");
    QV_GlobalInventory::Clear();
}

Routine QV_AsyncInventory::TakeAll() {
    while (std::exchange(isDue_, false)) {
        if (QV_GlobalInventory::IsEmpty()) {
            Asking catalogue(GetCatalogue{});
            co_await catalogue;
        }
        Asking held(GetInventory{QV_SignedIn::Me()});
        co_await held;
        // The service sends only one notice of a present, so after a lost answer the game must ask again by itself.
        if (held->IsLost()) CallLater("again", 60, [this] { LoadUserInventory(); });
        if (!*held) continue;
        for (const QV_Item& item : **held) {
            Log::Debug("Online", "holds {} {}", item.quantity, item.name);
            if (item.quantity > 0 && Knows(item)) Take(item);
        }
    }
}

// The service may already have handed out the item when the answer is lost. A retry of the same call brings it again.
[[maybe_unused]] static const bool isKept = KeptCalls::Learn<DebitItem>();

void QV_AsyncInventory::Take(const QV_Item& item) {
    auto isAsked = [&](const DebitItem& call) { return call.item == item.id; };
    if (std::ranges::any_of(KeptCalls::Own().Waiting<DebitItem>(), isAsked)) return void(isLeft_ = true);
    const std::string* sender = item.attributes.Find("User");
    KeptCalls::Own().Ask(DebitItem{QV_SignedIn::Me(), item.id, item.quantity, item.name, sender ? *sender : ""});
}
void DebitItem::Keep(const Reply&) const {
    QV_Item taken{item, name, units};
    if (!sender.empty()) taken.attributes["User"] = sender;
    QV_AsyncInventory::Instance->Taken(taken);
}
void QV_AsyncInventory::Taken(const QV_Item& item) {
    OnItemTakenEvent(item);
    if (std::exchange(isLeft_, false)) LoadUserInventory();
}
