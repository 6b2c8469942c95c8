// Silent notices from one game to another: "<<::>>" and a code, then fields.
#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/chat/ChatMarks.h"
#include "online/chat/IrcClient.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"

using Service = QV_AsyncMultiplayer;

namespace Code {
constexpr const char *Online = "-<+>", *Offline = "-<->", *AskStatus = "-<+|->", *AskEcho = "-<|:|>",
                     *ReplyEcho = "-<|::|>", *Activity = "-<<>>", *ProfileScores = "-<-+>", *SaveData = "-<<+>>",
                     *Leaderboard = "-<><>", *JoiningRequest = "-<<1>>", *Invites = "-<<2>>", *Custom = "-<++>",
                     *LastSave = "-<<3>>";
}
static constexpr const char *ItemsSent = "IN_R", *WalletChanged = "CW_R";

// The text of a notice. Empty if a field is empty or contains the mark between fields.
static std::string NoticeText(const std::string& code, const std::vector<std::string>& fields) {
    std::string text = ChatMarks::Silent + code;
    for (const std::string& field : fields) {
        if (field.empty() || field.find(ChatMarks::Field) != field.npos) return "";
        text += ChatMarks::Field + field;
    }
    // A random number, so that equal notices usually differ.
    return text + ChatMarks::Field + std::to_string(Random::Show.Range(1, 200));
}

void QV_ChatHandler::SendToRoom(Type room, const std::string& code, const Fields& fields) {
    Ptr<QV_ChatChannel> channel = GetChannel(room);
    std::string text = NoticeText(code, fields);
    const bool isSilent = isElsewhere_ && code != Code::LastSave;
    if (channel && IsConnected() && !text.empty() && !isSilent) client_->SendMessage(text, channel->name);
}
void QV_ChatHandler::SendToAlliance(const std::string& code, const Fields& fields) {
    if (SilentMessagingEnable) SendToRoom(Type::Clan, code, fields);
}
void QV_ChatHandler::SendToUser(const std::string& userName, const std::string& code, const Fields& fields) {
    std::string text = NoticeText(code, fields);
    if (SilentMessagingEnable && IsConnected() && !userName.empty() && !text.empty())
        client_->SendMessage(text, IrcUser::Of(userName).Nick);
}

void QV_ChatHandler::SendStatus() {
    const char* status = paused_ ? Code::Offline : Code::Online;
    SendToRoom(Type::Clan, status, {});
    SendToRoom(Type::Alias, status, {std::to_string(playsSince_)});
}

void QV_ChatHandler::LookForOtherDevices(const IrcChannel& ownRoom) {
    const IrcUser& me = client_->User();
    hasAsked_ = !isElsewhere_ && std::ranges::any_of(ownRoom.Users, [&](auto& user) {
        return user.Nick != me.Nick && user.UserName() == me.UserName();
    });
    if (hasAsked_) return AskOtherDevice();
    if (playsSince_ == 0) playsSince_ = GameClock::Seconds();
    SendStatus();
}
void QV_ChatHandler::AskOtherDevice() { SendToRoom(Type::Alias, Code::AskStatus, {}); }

// Answers the player's other device, but only after all waiting messages were read: if this device slept, they may say
// that the player has moved to the other one.
void QV_ChatHandler::AnswerOtherDevice() {
    if (std::exchange(isAskedThere_, false) && !isSecondDevice_)
        SendToRoom(Type::Alias, Code::Online, {std::to_string(playsSince_)});
}

// Another device says that the player plays there. The later claim wins. If both devices name the same time, their
// nicks decide, so that both agree.
void QV_ChatHandler::HearClaim(const IrcUser& there, const Fields& status) {
    const bool saysWhen = status.size() > 2;
    const std::int64_t since = saysWhen ? ParseLong(status[1]) : GameClock::Seconds();
    const bool isLater = !saysWhen || std::pair(since, there.Nick) > std::pair(playsSince_, client_->User().Nick);
    saidThere_ = std::max(saidThere_, since);
    (isLater ? isSecondDevice_ : isAskedThere_) = true;
}

void QV_ChatHandler::GoOnHere(std::int64_t saidAt) {
    isElsewhere_ = isSecondDevice_ = false;
    playsSince_ = saidAt;
    SendStatus();
}
void QV_ChatHandler::GoOnElsewhere() { isElsewhere_ = true; }
void QV_ChatHandler::SendLastSave() { SendToRoom(Type::Alias, Code::LastSave, {}); }
void QV_ChatHandler::AskStatus() { SendToAlliance(Code::AskStatus, {}); }
void QV_ChatHandler::SendActivityRefresh() { SendToAlliance(Code::Activity, {}); }
void QV_ChatHandler::SendClanProfileScoresRefresh() { SendToAlliance(Code::ProfileScores, {}); }
void QV_ChatHandler::SendClanWalletRefresh() { SendToAlliance(Code::Custom, {clanId_, WalletChanged}); }
void QV_ChatHandler::SendClanSaveDataRefresh(const std::vector<std::string>& keys) {
    std::string names = engine::Join(keys, ChatMarks::Part);
    // Without names of keys, the other members' games fetch all data. This also happens if one line can't hold all
    // names.
    if (names.empty() || names.size() > IrcClient::LongestText) names = ChatMarks::Part;
    SendToAlliance(Code::SaveData, {names, "changed"});
}
void QV_ChatHandler::SendLeaderboardRefresh(const std::string& leagueId, std::int64_t timestamp,
                                            const std::string& boardId) {
    if (leagueId.empty() || boardId.empty() || timestamp < 1) return;
    SendToAlliance(Code::Leaderboard,
                   {engine::Join({leagueId, std::to_string(timestamp), boardId}, ChatMarks::Part), leagueId});
}
void QV_ChatHandler::SendNotificationRefresh(const std::string& toUserName) {
    SendToUser(toUserName, ChatMarks::News, {toUserName});
}
void QV_ChatHandler::SendClanJoiningRequestRefresh(const std::string& toUserName) {
    SendToUser(toUserName, Code::JoiningRequest, {toUserName});
}
void QV_ChatHandler::SendInvitesRefresh(const std::string& toUserName) {
    SendToUser(toUserName, Code::Invites, {toUserName});
}
void QV_ChatHandler::SendItemsRefresh(const std::string& toUserName) {
    SendToUser(toUserName, Code::Custom, {toUserName, ItemsSent});
}

void QV_ChatHandler::OnNotice(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, const std::string& text) {
    Fields fields = Split(std::string_view(text).substr(ChatMarks::Silent.size()), ChatMarks::Field);
    const std::string code = fields.front();
    if (IsOtherDevice(from)) {
        if (code == Code::AskStatus) return void(isAskedThere_ |= channel->channelType == Type::Alias);
        if (code == Code::LastSave) return void(hasSavedThere_ = true);
        bool isStatus = code == Code::Online || code == Code::Offline;
        if (!isStatus) AskOtherDevice();
        else if (channel->channelType == Type::Alias) HearClaim(from, fields);
    }
    if (code == Code::Online || code == Code::Offline) return SetOnline(channel, from.UserName(), code == Code::Online);
    if (code == Code::AskStatus || code == Code::AskEcho || code == Code::ReplyEcho)
        SetOnline(channel, from.UserName(), true);
    if (!SilentMessagingEnable) return;
    if (code == Code::AskStatus) return void(owesStatus_ = true);
    if (code == Code::AskEcho && fields.size() > 2)
        return SendToUser(from.UserName(), Code::ReplyEcho, {Service::userName, fields[2]});
    if (fields.size() > 1) fields.pop_back();
    if (!std::ranges::count(notices_, fields)) notices_.push_back(fields);
}

// Fetches the news about a new member, who couldn't send a notice before entering the alliance's room.
void QV_ChatHandler::OnCameToAlliance(const std::string& userName) {
    Ptr<QV_Clan> clan = Service::Instance->Clan();
    if (!clan || clan->HasMember(userName) || !SilentMessagingEnable) return;
    notices_.push_back({Code::Activity});
    // The member may not be new, but have a new name. Then the shared data have that name, too, so they are fetched
    // again.
    notices_.push_back({Code::SaveData, "", ""});
}

// Ignores the time in the notice, which comes from the sender's clock.
static void ReportChangedBoard(const std::vector<std::string>& parts) {
    if (parts.size() < 3 || !Service::IsInitialized() || !Service::Instance->player->leagues) return;
    Ptr<QV_League> league = Service::Instance->player->leagues->GetLeague(parts[0]);
    if (!league || league->Status() != QV_LeagueStatus::Started) return;
    if (std::ranges::count(league->leaderboardConfigs, parts[2], [](auto& board) { return board->id; }))
        QV_AsyncChat::OnRefreshLeagueLeaderboard(league);
}

// Waits for a second after the last notices, and fetches all changed data at once. Otherwise a member who sends very
// many notices would bring the other members' games to a standstill.
void QV_ChatHandler::ActOnNotices() {
    constexpr double Pause = 1;
    if (notices_.empty() || Time::Unscaled() < actedAt_ + Pause) return;
    actedAt_ = Time::Unscaled();
    std::optional<Fields> changed;  // one notice for all changed data of the alliance
    for (auto& notice : std::exchange(notices_, {})) {
        if (notice[0] != Code::SaveData || notice.size() < 3) Act(notice);
        else if (!changed) changed = notice;
        else if (notice[1].empty() || (*changed)[1].empty()) (*changed)[1] = "";  // no keys: everything
        else (*changed)[1] += ChatMarks::Part + notice[1];
    }
    if (changed) Act(*changed);
}

void QV_ChatHandler::Act(const Fields& fields) {
    const std::string& code = fields[0];
    auto field = [&](std::size_t place) { return place < fields.size() ? fields[place] : std::string(); };
    bool isForMe = Service::IsMatched(field(1), Service::userName);
    if (code == ChatMarks::News && isForMe) QV_AsyncNotices::Instance->PollNotificationsOnce();
    if (code == Code::JoiningRequest && isForMe) AskService(GetClanJoinRequests{ClanCall::Own()});
    if (code == Code::Invites && isForMe) AskService(GetPendingClanInvites{Service::Me()});
    if (code == Code::Custom && isForMe && field(2) == ItemsSent) QV_AsyncInventory::Instance->LoadUserInventory();
    if (clanId_.empty()) return;
    if (code == Code::Activity)
        ClanActivityManager::Instance->FetchNextActivities(), QV_AsyncNotices::Instance->PollNotificationsOnce();
    if (code == Code::Custom && field(2) == WalletChanged) AskService(GetClanWallet{clanId_});
    if (code == Code::ProfileScores) AskService(GetClanProfileScores{clanId_, Service::Me()});
    if (code == Code::Leaderboard) ReportChangedBoard(Split(field(1), ChatMarks::Part));
    if (code != Code::SaveData || fields.size() < 3) return;
    Fields keys = Split(field(1), ChatMarks::Part);
    std::erase(keys, "");
    if (keys.empty()) AskService(GetClanMembers{clanId_});
    AskService(GetClanSavedData{clanId_, Service::Me(), keys});
}
