#include "online/service/QV_AsyncNotices.h"

#include <algorithm>
#include <array>

#include "engine/base/Guid.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/clan/QV_Clan.h"
#include "online/records/LeagueEvents.h"
#include "online/records/NoticeCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"

void QV_AsyncNotices::StartPollingNotifications() {
    if (!isPlayerValid()) return;
    StopPollingNotifications();
    IsPollNotificationsActive = true;
    Repeat();
}
void QV_AsyncNotices::StopPollingNotifications() {
    IsPollNotificationsActive = false;
    CancelCall("poll");
}
void QV_AsyncNotices::Repeat() {
    PollNotificationsOnce();
    CallLater("poll", float(QV_ServerLayer::NotificationPollInterval), [this] { Repeat(); });
}
void QV_AsyncNotices::PollNotificationsOnce() {
    if (isAsked_) isWanted_ = true;
    else if (IsPollNotificationsActive) Poll();
}

// The service deletes messages when it has delivered them. If the answer was lost, a retry with the same id brings them
// again.
void QV_AsyncNotices::Poll() {
    const bool isRepeat = !askedAs_.empty();
    if (!isRepeat) askedAs_ = engine::NewGuid();
    isAsked_ = true, isWanted_ = false;
    auto answered = [this, isRepeat, id = askedAs_](auto& mailbox) {
        if (id != askedAs_) return;  // the answer belongs to a player who has signed out
        isAsked_ = false;
        if (!mailbox.IsLost() || mailbox.Error().err_code == OBException::Unreadable) askedAs_.clear();
        if (mailbox) OnReceived(mailbox->msgs);  // ignores `count`, because the service has deleted the messages anyway
        if (isWanted_ || (mailbox && isRepeat)) PollNotificationsOnce();
    };
    AskService(GetNotices{QV_SignedIn::Me(), QV_ServerLayer::NotificationPollMsgLimit}, {this, answered}, askedAs_);
}

void QV_AsyncNotices::SignedOut() {
    StopPollingNotifications();
    isAsked_ = isWanted_ = false, askedAs_.clear();
}
void QV_AsyncNotices::Created() {
    QV_AsyncMultiplayer::OnLoginSuccessEvent.Add(this, [this](Ptr<QV_Player>) { isRead_ = false; });
    LeagueEvents::OnLeagueTimeOverEvent.Add(this, &QV_AsyncNotices::PollNotificationsOnce);
}

void QV_AsyncNotices::OnReceived(const std::vector<OBNotificationMessage>& messages) {
    bool askedForLeagues = Read(messages);
    for (auto& message : messages)
        if (isPlayerValid()) OnNoticeEvent(message);
    if (!isPlayerValid() || std::exchange(isRead_, true)) return;
    SendProfileScores({{"days", NumberText(Player()->joinedDays)}});
    // Loads the leagues, which also finds the rewards of those that ended meanwhile.
    if (!askedForLeagues) LeagueEvents::OnListsOldEvent();
}

// Logs what can't be read in a message, because the service has already deleted it.
static void TellUnread(const OBNotificationMessage& message) {
    auto tell = [&message](const char* what, const auto& read) {
        if (read) return;
        Log::Warn("Online", "the {} of a notice can't be read: {}", what, read.Error());
        Log::Debug("Online", "{}", message.raw_msg->Print());
    };
    tell("sender", engine::FromJson<Ptr<QV_User>>(message.from()));
    tell("alliance", engine::FromJson<Ptr<QV_Clan>>(message.custom()["clan"]));
    static constexpr std::array sent{OBMsgType::MSG_TYPE_NEW_CHALLENGE, OBMsgType::MSG_TYPE_CHALLENGE_REPLY,
                                     OBMsgType::MSG_TYPE_GIFT_RECEIVED, OBMsgType::MSG_TYPE_GIFT_REQUEST_RECEIVED};
    if (!message.raw_msg->IsObject() || (std::ranges::count(sent, message.type) && !message.from()))
        Log::Warn("Online", "a notice lacks its sender: {}", NameOf(message.type));
}

bool QV_AsyncNotices::Read(const std::vector<OBNotificationMessage>& messages) {
    bool newSessions = false;
    List<QV_League> leagues;
    for (auto& message : messages) {
        Log::Debug("Online", "notice {}", NameOf(message.type));
        TellUnread(message);
        bool isFight = message.type == OBMsgType::MSG_TYPE_NEW_COMPLETED_SESSION;
        Ptr<QV_Session> fight = isFight ? QV_Session::FromNotice(message.custom()) : nullptr;
        if (isFight && !fight) Log::Warn("Online", "a notice of a fight can't be read: {}", message.custom().Print());
        // If the fight history already has this fight, it also has its outcome, so the notice adds nothing.
        if (fight && !Player()->sessions->GetSession(fight->id))
            newSessions = true, Player()->sessions->AddSession(fight, true);
        auto told = engine::FromJson<Ptr<QV_League>>(message.league());
        if (!told) Log::Warn("Online", "a notice of a league can't be read: {}", told.Error());
        if (!told || !*told) continue;
        bool starts = message.type == OBMsgType::MSG_TYPE_LEAGUE_STARTED;
        bool ends = message.type == OBMsgType::MSG_TYPE_LEAGUE_COMPLETED;
        auto status = starts ? QV_LeagueStatus::Started : ends ? QV_LeagueStatus::Completed : QV_LeagueStatus::UpComing;
        if (auto league = Player()->leagues->AddLeague(*told, status)) leagues.push_back(league);
    }
    if (newSessions) Player()->sessions->CheckForRevengeTaken();
    if (leagues.empty()) return false;
    LeagueEvents::OnLeaguesEvent(leagues, true);
    // Loads the leagues again, because the service decides which of them the player may see.
    LeagueEvents::OnListsOldEvent();
    return true;
}
