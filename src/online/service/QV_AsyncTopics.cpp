#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncRewards.h"
#include "online/service/QV_AsyncSavedData.h"
#include "online/service/QV_AsyncSearch.h"

template <class... Topics>
static void Add(SceneObject& service) {
    (void(Topics::Instance = service.Add<Topics>()), ...);
}

// If several topics listen to the same event, they get it in this order.
void QV_AsyncMultiplayer::AddTopics() {
    Add<QV_AsyncSearch, QV_AsyncSavedData, QV_AsyncInventory, QV_AsyncNotices, QV_AsyncLeagues, QV_AsyncRewards,
        QV_AsyncChat, ClanMembership, QV_AsyncClanData, ClanActivityManager>(Object());
}
