#include "online/service/QV_AsyncInventory.h"

#include "engine/base/Guid.h"
#include "online/records/ItemCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"

void QV_AsyncInventory::LoadUserInventory() {
    if (!MayTake()) return;
    isDue_ = true;
    if (!IsRoutineRunning("take")) StartRoutine("take", TakeAll());
}
void QV_AsyncInventory::SignedOut() {
    StopRoutine("take");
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
        if (!*held) continue;
        for (const QV_Item& item : **held) {
            if (item.quantity < 1) continue;
            Routine taking = Take(item);
            co_await taking;
        }
    }
}

// The service may have given it away although its answer is lost: the same question again brings it.
Routine QV_AsyncInventory::Take(QV_Item item) {
    const std::string id = engine::NewGuid();
    for (;; co_await RealSeconds(30)) {
        Asking taken(DebitItem{QV_SignedIn::Me(), item.id, item.quantity}, id);
        co_await taken;
        if (*taken) OnItemTakenEvent(item);
        if (!taken->IsLost()) break;
    }
}
