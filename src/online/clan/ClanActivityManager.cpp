#include "online/clan/ClanActivityManager.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/service/OtherGames.h"

using S = QV_SignedIn;

void ClanActivityManager::Created() { OtherGames::OnClanNews.Add(this, &ClanActivityManager::FetchNextActivities); }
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

// Waits in real seconds, because the alliance's news also changes while the game is paused.
Routine ClanActivityManager::Poll() {
    const int pause = std::max(1, int(QV_ServerLayer::ClanActivityPollInterval));
    for (;;) {
        if (!isPaused_) FetchNextActivities();
        const std::int64_t asked = GameClock::Seconds();
        for (int i = 0; i < pause && GameClock::Seconds() - asked <= pause; ++i) co_await engine::RealSeconds(1);
    }
}

// Also asks while an answer is on its way, since that answer may lack the latest event.
void ClanActivityManager::FetchNextActivities() {
    if (!since_) return;
    Log::Debug("Online", "the alliance's news since {}", since_);
    GetClanActivities call{S::ClanId(), since_, 0, QV_ServerLayer::ClanActivityPollMsgLimit};
    AskService(call, {this, [this, clan = call.clanId](auto& answer) {
                          if (!since_ || clan != S::ClanId()) return;
                          if (answer) Receive(*answer);
                          else if (answer.Error().err_str == "E_GROUP_NOT_FOUND") AskService(GetProfile::Own());
                      }});
}

void ClanActivityManager::Receive(const List<QV_ClanActivity>& activities) {
    IsActivitiesPolledOnce = true;
    QV_ClanActivities::News news = S::Clan()->activities->Follow(activities);
    Log::Debug("Online", "{} of them have come, {} are new", activities.size(), news.added.size());
    // The next request begins one second earlier, because more may have happened within the second of the last event.
    since_ = std::max(since_, S::Clan()->activities->lastActivityTimeStamp - 1);
    OnClanActivitiesReceived(news);
    // If the members' list is empty, it hasn't come yet, or its answer was lost.
    const bool wasListLost = S::Clan()->members.empty();
    if (news.membersChanged || wasListLost) AskService(GetClanMembers{S::ClanId()});
    bool isOfAnotherStrength = news.detailsChanged || news.membersChanged;
    if (isOfAnotherStrength) AskService(GetClanInfo{S::ClanId()});
    if (news.requestsChanged) AskService(GetClanJoinRequests{ClanCall::Own()});
}
