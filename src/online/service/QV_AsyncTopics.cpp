// The topics of the online service. Those that listen to the same answer hear of it in this order.
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncWallet.h"

template <class... Topics>
static void Add(SceneObject& service) {
    (void(Topics::Instance = service.Add<Topics>()), ...);
}

void QV_AsyncMultiplayer::AddTopics() { Add<QV_AsyncWallet, QV_AsyncInventory>(Object()); }
