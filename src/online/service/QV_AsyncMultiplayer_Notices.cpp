// The player's mailbox, and notices to other players.
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/OBNotifications.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Sessions.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

void S::StartPollingNotifications(int seconds, Tag tag) {
    if (!isPlayerValid() || !currentPlayerUser) return;
    if (seconds > 0) OBManager::instance->notification_poll_interval = seconds;
    IsPollNotificationsActive = true;
    OBNotifications::StartNotificationLoop(false, tag);
}
void S::PollNotificationsOnce(Tag tag) {
    if (pollInProgress_ || !IsPollNotificationsActive || !isPlayerValid() || !currentPlayerUser || !InitialCheck(tag))
        return;
    pollInProgress_ = true;
    OBNotifications::StartNotificationLoop(true, tag);
}
void S::StopPollingNotifications() {
    pollInProgress_ = IsPollNotificationsActive = false;
    OBNotifications::StopNotificationLoop();
}

void S::RegisterDeviceToken(Text token, Tag tag) {
    if (!token.empty() && IsLoginCreated() && currentPlayerUser && InitialCheck(tag))
        OBNotifications::RegisterDevice(currentPlayerUser, token, tag.empty() ? token : tag);
}
void S::UnRegisterDeviceToken(Tag tag) {
    if (IsLoginCreated() && currentPlayerUser && InitialCheck(tag))
        OBNotifications::UnregisterDevice(currentPlayerUser, tag);
}
void S::PostNotification(Text user, Text message, int config, bool pushOnly, const TextMap& customData, Tag tag) {
    if (IsLoginCreated() && !user.empty() && !message.empty() && InitialCheck(tag))
        OBNotifications::Post(GetUser(QV_Login_Type::UserName, user), message, config, pushOnly && config != -1,
                              customData, tag);
}

void S::WireNotices() {
    using Events::Notifications;
    Forward(Notifications::OnDeviceRegistrationSucceeded, OnRegisterDeviceTokenSuccessEvent);
    Forward(Notifications::OnDeviceUnregistrationSucceeded, OnUnRegisterDeviceTokenSuccessEvent);
    Forward(Notifications::OnPostNotificationSuccess, OnPostNotificationSuccessEvent);
    Forward(Notifications::OnDeviceRegistrationFailed, OnRegisterDeviceTokenFailureEvent);
    Forward(Notifications::OnDeviceUnregistrationFailed, OnUnRegisterDeviceTokenFailureEvent);
    Forward(Notifications::OnPostNotificationFailed, OnPostNotificationFailureEvent);
    // The loop's polls never counted as requests that somebody waits for.
    Notifications::OnNotificationMsgsReceived.Add(
        this, [this](const List<OBNotificationMessage>& messages, Tag tag) {
            bool askedForLeagues = isPlayerValid() && OnNotices(messages, tag);
            OnSuccess(tag, !std::exchange(pollInProgress_, false));
            if (!isPlayerValid() || std::exchange(IsNotificationsPolledOnce, true)) return;
            OnNotificationPollCalledOnce();
            UpdateProfileScores(player->userName, {{"days", NumberText(player->joinedDays)}}, "", "days");
            if (!askedForLeagues) GetRunningLeagues_QV("");  // and for the rewards of those that ended meanwhile
        });
    Notifications::OnNotificationReqFailed.Add(this, [this](const OBException& error, Tag tag) {
        OnFaliure(error, tag, !std::exchange(pollInProgress_, false));
    });
}

bool S::OnNotices(const List<OBNotificationMessage>& messages, Tag tag) {
    bool newSessions = false;
    List<QV_League> started, completed, upcoming;
    for (auto& message : messages) {
        if (message->session && !player->sessions->GetSession(message->session->sess_id))
            newSessions = player->sessions->AddSession(*message->session, 0) >= 0;
        if (!message->league) continue;
        bool starts = message->type == OBMsgType::MSG_TYPE_LEAGUE_STARTED;
        bool ends = message->type == OBMsgType::MSG_TYPE_LEAGUE_COMPLETED;
        int index = player->leagues->AddLeague(*message->league, starts ? QV_LeagueStatus::Started
                                                                 : ends ? QV_LeagueStatus::Completed
                                                                        : QV_LeagueStatus::UpComing);
        if (index >= 0)
            (starts ? started : ends ? completed : upcoming).push_back(player->leagues->leagueList[std::size_t(index)]);
    }
    if (newSessions) {
        player->sessions->CheckForRevengeTaken();
        OnGetSessionsSuccessEvent(player->sessions, player->sessions->RecentSessions(), tag);
    }
    if (!started.empty()) OnLeaguesStartedEvent(player->leagues, started, tag);
    if (!completed.empty()) OnLeaguesCompletedEvent(player->leagues, completed, tag);
    bool changed = !started.empty() || !completed.empty();
    if (changed) GetRunningLeagues_QV("");  // it knows for whom they are
    if (!upcoming.empty()) OnLeaguesUpcomingEvent(player->leagues, upcoming, tag);
    return changed;
}
