#include "screens/alliance/AllianceBadges.h"

#include <algorithm>

#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "screens/alliance/AllianceActions.h"

static int Unread(QV_ChatChannel::ChannelType room) {
    QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    Ptr<QV_ChatChannel> channel = chat ? chat->GetChannel(room) : nullptr;
    return channel ? channel->NewMessagesCount() : 0;
}

int AllianceBadges::Texts() { return Unread(QV_ChatChannel::ChannelType::Clan); }
int AllianceBadges::Private() { return Unread(QV_ChatChannel::ChannelType::UserToUser); }
int AllianceBadges::Requests() {
    Ptr<QV_Clan> clan = AllianceActions::Leads() ? QV_AsyncMultiplayer::Instance->Clan() : nullptr;
    return clan ? int(std::ranges::count_if(clan->requests->requestList,
                                            [](auto& request) { return request->IsOpen(); }))
                : 0;
}
