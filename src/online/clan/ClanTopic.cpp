#include "online/clan/ClanTopic.h"

#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

bool ClanTopic::MayAsk() {
    return QV_ServerLayer::IsEnabled && QV_ServerLayer::IsClanEnabled && isPlayerValid() && PlayerUser();
}
Ptr<QV_Clan> ClanTopic::Own() { return isPlayerValid() && Player()->HasJoinedClan() ? Player()->clan : nullptr; }
bool ClanTopic::IsOwn(const OBClan& clan) { return isPlayerValid() && Player()->IsJoinedToClan(clan.id); }
QV_ChatHandler* ClanTopic::Chat() {
    return QV_AsyncChat::IsConnected() ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
}

void ClanTopic::ForwardRefusal(Failed& failed, RefusedEvent& told) {
    failed.Add(this, [&told](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        told(error.err_code, error.err_str, error.extra_data, tag);
    });
}
