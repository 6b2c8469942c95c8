#include "online/clan/ClanActivityManager.h"

#include "core/GameClock.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/service/Ask.h"
#include "online/service/QV_ServerLayer.h"
#include "online/service/QV_SignedIn.h"

using S = QV_SignedIn;

void ClanActivityManager::Begin() {
    constexpr std::int64_t Day = 86400;
    std::int64_t lookBack = QV_ServerLayer::ClanActivityBeforeSeconds;
    since_ = GameClock::Seconds() - (lookBack < 60 ? Day : lookBack);
    isPaused_ = false;
    RestartRoutine("poll", Poll());
}
void ClanActivityManager::Stop() {
    StopRoutine("poll");
    since_ = 0, IsActivitiesPolledOnce = false;
}

Routine ClanActivityManager::Poll() {
    for (;; co_await engine::RealSeconds(float(QV_ServerLayer::ClanActivityPollInterval)))
        if (!isPaused_) FetchNextActivities();
}

void ClanActivityManager::FetchNextActivities() {
    if (!since_) return;
    GetClanActivities call{S::ClanId(), since_, 0, QV_ServerLayer::ClanActivityPollMsgLimit};
    AskService(call, {this, [this, clan = call.clanId](auto& answer) {
                          if (answer && since_ && clan == S::ClanId()) Receive(*answer);
                      }});
}

// What has happened makes other things here old.
void ClanActivityManager::Receive(const List<QV_ClanActivity>& activities) {
    IsActivitiesPolledOnce = true;
    QV_ClanActivities::News news = S::Clan()->activities->Follow(activities);
    since_ = std::max(since_, S::Clan()->activities->lastActivityTimeStamp - 1);  // the service has its own clock
    OnClanActivitiesReceived(news);
    if (news.membersChanged) AskService(GetClanMembers{S::ClanId()});
    if (news.detailsChanged) AskService(GetClanInfo{S::ClanId()});
    if (news.requestsChanged) AskService(GetClanJoinRequests{ClanCall::Own()});
}
