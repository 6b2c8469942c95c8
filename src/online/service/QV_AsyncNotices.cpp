#include "online/service/QV_AsyncNotices.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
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
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMatches.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

void QV_AsyncNotices::StartPollingNotifications(int seconds, Tag tag) {
    if (!isPlayerValid()) return;
    if (seconds > 0) OBManager::instance->notification_poll_interval = seconds;
    IsPollNotificationsActive = true;
    OBNotifications::StartNotificationLoop(false, QV_Route{QV_Route::Background, "", tag}.Text());
}
void QV_AsyncNotices::PollNotificationsOnce(Tag tag) {
    if (pollInProgress_ || !IsPollNotificationsActive || !isPlayerValid() || !InitialCheck(tag)) return;
    pollInProgress_ = true;
    OBNotifications::StartNotificationLoop(true, tag);
}
void QV_AsyncNotices::StopPollingNotifications() {
    pollInProgress_ = IsPollNotificationsActive = false;
    OBNotifications::StopNotificationLoop();
}

void QV_AsyncNotices::RegisterDeviceToken(Text token, Tag tag) {
    if (!token.empty() && isPlayerValid() && InitialCheck(tag))
        OBNotifications::RegisterDevice(PlayerUser(), token, tag.empty() ? token : tag);
}

void QV_AsyncNotices::SignedOut() {
    StopPollingNotifications();
    polledOnce_ = false;
}
void QV_AsyncNotices::BrokenOff(const OBException& error, const QV_Route& route) {
    bool ofMailbox = !error.changes && error.path.starts_with("notifications/");
    if (ofMailbox && route.kind != QV_Route::Background) pollInProgress_ = false;
}

void QV_AsyncNotices::Created() {
    using Events::Notifications;
    Forward(Notifications::OnDeviceRegistrationSucceeded, OnRegisterDeviceTokenSuccessEvent);
    Forward(Notifications::OnDeviceUnregistrationSucceeded, OnUnRegisterDeviceTokenSuccessEvent);
    Forward(Notifications::OnPostNotificationSuccess, OnPostNotificationSuccessEvent);
    Forward(Notifications::OnDeviceRegistrationFailed, OnRegisterDeviceTokenFailureEvent);
    Forward(Notifications::OnDeviceUnregistrationFailed, OnUnRegisterDeviceTokenFailureEvent);
    Forward(Notifications::OnPostNotificationFailed, OnPostNotificationFailureEvent);
    QV_AsyncMultiplayer::OnLoginSuccessEvent.Add(this, [this](Ptr<QV_Player>, Tag) { polledOnce_ = false; });
    Notifications::OnNotificationMsgsReceived.Add(this, [this](const List<OBNotificationMessage>& messages, Tag tag) {
        OnReceived(messages, QV_Route::Read(tag));
    });
    Notifications::OnNotificationReqFailed.Add(this, [this](const OBException& error, Tag tag) {
        QV_Route route = QV_Route::Read(tag);
        BrokenOff(error, route);
        OnFaliure(error, route.tag, route.kind == QV_Route::Background);
    });
}

void QV_AsyncNotices::OnReceived(const List<OBNotificationMessage>& messages, const QV_Route& route) {
    bool askedForLeagues = isPlayerValid() && Read(messages, route.tag);
    if (route.kind != QV_Route::Background) pollInProgress_ = false;
    OnSuccess(route.tag, route.kind == QV_Route::Background);
    if (!isPlayerValid() || std::exchange(polledOnce_, true)) return;
    OnNotificationPollCalledOnce();
    SendProfileScores({{"days", NumberText(Player()->joinedDays)}});
    // And for the rewards of those that ended meanwhile.
    if (!askedForLeagues) QV_AsyncLeagues::Instance->GetRunningLeagues_QV("");
}

bool QV_AsyncNotices::Read(const List<OBNotificationMessage>& messages, Tag tag) {
    bool newSessions = false;
    List<QV_League> started, completed, upcoming;
    for (auto& message : messages) {
        if (message->session && !Player()->sessions->GetSession(message->session->sess_id))
            newSessions |= Player()->sessions->AddSession(*message->session, 0) >= 0;
        if (!message->league) continue;
        bool starts = message->type == OBMsgType::MSG_TYPE_LEAGUE_STARTED;
        bool ends = message->type == OBMsgType::MSG_TYPE_LEAGUE_COMPLETED;
        auto status = starts ? QV_LeagueStatus::Started : ends ? QV_LeagueStatus::Completed : QV_LeagueStatus::UpComing;
        if (auto league = Player()->leagues->AddLeague(*message->league, status))
            (starts ? started : ends ? completed : upcoming).push_back(league);
    }
    if (newSessions) {
        Player()->sessions->CheckForRevengeTaken();
        QV_AsyncMatches::OnGetSessionsSuccessEvent(Player()->sessions, Player()->sessions->RecentSessions(), tag);
    }
    if (!started.empty()) QV_AsyncLeagues::OnLeaguesStartedEvent(Player()->leagues, started, tag);
    if (!completed.empty()) QV_AsyncLeagues::OnLeaguesCompletedEvent(Player()->leagues, completed, tag);
    bool changed = !started.empty() || !completed.empty();
    if (changed) QV_AsyncLeagues::Instance->GetRunningLeagues_QV("");  // it knows for whom they are
    if (!upcoming.empty()) QV_AsyncLeagues::OnLeaguesUpcomingEvent(Player()->leagues, upcoming, tag);
    return changed;
}
