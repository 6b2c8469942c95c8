#include "online/clan/ClanActivityManager.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncChat.h"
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

// In real seconds, as news don't wait for a game that stands still, and at once when much time has passed in one leap.
// An empty feed is read like any other: pages of a few entries would lose what else has happened on the first day.
Routine ClanActivityManager::Poll() {
    const int pause = std::max(1, int(QV_ServerLayer::ClanActivityPollInterval));
    for (;;) {
        if (!isPaused_) FetchNextActivities();
        const std::int64_t asked = GameClock::Seconds();
        for (int i = 0; i < pause && GameClock::Seconds() - asked <= pause; ++i) co_await engine::RealSeconds(1);
    }
}

// Also while an answer is on its way: that one may lack what has just happened. What comes late about a former alliance
// says nothing about the one he is in now.
void ClanActivityManager::FetchNextActivities() {
    if (!since_) return;
    Log::Debug("Online", "the alliance's news since {}", since_);
    GetClanActivities call{S::ClanId(), since_, 0, QV_ServerLayer::ClanActivityPollMsgLimit};
    AskService(call, {this, [this, clan = call.clanId](auto& answer) {
                          if (!since_ || clan != S::ClanId()) return;
                          if (answer) Receive(*answer);
                          else if (answer.Error().err_str == "E_GROUP_NOT_FOUND")
                              AskService(GetProfile::Own());  // its last member has left it, on another device
                      }});
}

void ClanActivityManager::TellNews() {
    if (!S::isPlayerValid()) return;
    Instance->FetchNextActivities();
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendActivityRefresh(); });
}

// What has happened makes other things here old.
void ClanActivityManager::Receive(const List<QV_ClanActivity>& activities) {
    IsActivitiesPolledOnce = true;
    QV_ClanActivities::News news = S::Clan()->activities->Follow(activities);
    Log::Debug("Online", "{} of them have come, {} are new", activities.size(), news.added.size());
    since_ = std::max(since_, S::Clan()->activities->lastActivityTimeStamp - 1);  // the service has its own clock
    OnClanActivitiesReceived(news);
    const bool wasListLost = S::Clan()->members.empty();  // without it nobody seems to fight anywhere
    if (news.membersChanged || wasListLost) AskService(GetClanMembers{S::ClanId()});
    bool isOfAnotherStrength = news.detailsChanged || news.membersChanged;
    if (isOfAnotherStrength) AskService(GetClanInfo{S::ClanId()});
    if (news.requestsChanged) AskService(GetClanJoinRequests{ClanCall::Own()});
}
