#include "online/service/QV_AsyncChat.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/OtherGames.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"

static std::string AllianceOfPlayer(const QV_Player& player) { return player.HasJoinedClan() ? player.clan->id : ""; }

bool QV_AsyncChat::IsConnected() { return Instance && Instance->handler_ && Instance->handler_->IsConnected(); }

void QV_AsyncChat::JoinChatServer(const std::vector<std::string>& channels) {
    if (!QV_ServerLayer::IsChatEnabled || !isPlayerValid()) return;
    if (Player()->bIsGuest && !Player()->IsFBLinked()) return;
    bool isNew = !std::exchange(isWanted_, true);
    for (const std::string& channel : channels) {
        if (!std::ranges::count(wantedChannels_, channel)) wantedChannels_.push_back(channel);
        if (IsConnected())
            for (const std::string& room : Rooms({channel})) handler_->JoinChatChannel(room);
    }
    if (isNew) nextTry_ = 0, tries_ = 0;
}

void QV_AsyncChat::DisconnectChatServer() {
    handler_.reset();
    isWanted_ = isJoining_ = false;
    wantedChannels_.clear(), newNames_.clear(), toRing_.clear();
}
void QV_AsyncChat::SignedOut() {
    DisconnectChatServer();
    QV_ChatHandler::EnableAll(true);  // a fight turns the chat off, and the player may sign out during one
}

std::vector<std::string> QV_AsyncChat::Rooms(const std::vector<std::string>& wanted) const {
    std::string clan = AllianceOfPlayer(*Player());
    std::vector<std::string> rooms;
    for (const std::string& room : wanted) {
        if (clan.empty() && room.find(QV_ServerLayer::ClanSpecificChatChannelPrefix) != room.npos) continue;
        std::string name = engine::Replace(room, QV_ServerLayer::ClanSpecificChatChannelPrefix, clan);
        rooms.push_back(name.starts_with('#') ? name : "#" + name);
    }
    return rooms;
}

constexpr double Throttled = 17;  // seconds to wait after the server has refused a client that reconnected too fast

// Makes the next attempt to connect come soon. If the chat server was full, the long pause stays, so that somebody can
// leave meanwhile.
void QV_AsyncChat::Hurry() {
    if (Instance && !Instance->isFull_) Instance->nextTry_ = std::min(Instance->nextTry_, Time::Unscaled() + Throttled);
}

// Each attempt first asks the service for the chat's address, because that may have changed. The pauses between
// attempts grow, so that a restarted server isn't flooded.
void QV_AsyncChat::Update() {
    double now = Time::Unscaled();
    if (now < nextStep_) return;
    nextStep_ = now + 0.3;
    if (!isWanted_ || !isPlayerValid()) return;
    if (handler_) handler_->Update();
    if (IsConnected())
        for (const std::string& userName : std::exchange(toRing_, {})) Ring(userName);
    if (handler_ && handler_->ClanId() != AllianceOfPlayer(*Player())) handler_.reset(), nextTry_ = 0;
    // Seconds between two attempts to connect: doubled each time, from `First` up to `Longest`.
    constexpr double First = 3, Longest = 300;
    if (handler_ && handler_->TakeServerFull()) {
        isFull_ = true, nextTry_ = now + Longest;
        return OnChatServerFull();
    }
    if (IsConnected()) return void(tries_ = 0);
    bool isUnderWay = isJoining_ || (handler_ && handler_->IsConnecting());
    if (isUnderWay || now < nextTry_ || !QV_ChatHandler::ReConnectEnable || !Online()) return;
    nextTry_ = now + std::min(Longest, First * std::pow(2, tries_++));
    isFull_ = false;
    if (handler_ && handler_->TakeThrottled()) return void(nextTry_ = now + Throttled);
    Ask();
}

void QV_AsyncChat::Ask() {
    JoinChat call{QV_SignedIn::Me()};
    for (const std::string& room : Rooms(wantedChannels_)) call.sess_id.push_back(room.substr(1));
    isJoining_ = true;
    AskService(call, {this, [this](auto& info) {
                          isJoining_ = false;
                          if (info && isWanted_) OnJoined(*info);
                      }});
}

void QV_AsyncChat::Created() {
    QV_ChatHandler::EnableAll(true);
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(this, [this](AsyncErrorHandler::AsyncErrorTypes trouble, Text) {
        if (trouble != AsyncErrorHandler::AsyncErrorTypes::Online) return;
        nextTry_ = 0, tries_ = 0;
        if (handler_) handler_->HandleNetworkBack();
    });
    auto tell = [this](auto& event, auto send) {
        event.Add(this,
                  [send](const auto&... about) { TellOthers([&](QV_ChatHandler& chat) { (chat.*send)(about...); }); });
    };
    tell(OtherGames::OnClanNews, &QV_ChatHandler::SendActivityRefresh);
    tell(OtherGames::OnClanScores, &QV_ChatHandler::SendClanProfileScoresRefresh);
    tell(OtherGames::OnClanWallet, &QV_ChatHandler::SendClanWalletRefresh);
    tell(OtherGames::OnClanData, &QV_ChatHandler::SendClanSaveDataRefresh);
    tell(OtherGames::OnMailbox, &QV_ChatHandler::SendNotificationRefresh);
    tell(OtherGames::OnJoinRequests, &QV_ChatHandler::SendClanJoiningRequestRefresh);
    tell(OtherGames::OnInvites, &QV_ChatHandler::SendInvitesRefresh);
    GetProfile::OnNewNameEvent.Add(this, &QV_AsyncChat::FollowNewName);
    QV_AsyncMultiplayer::OnUpdateUserNameSuccessEvent.Add(this, [this](Text now, Text before, bool) {
        handler_.reset(), nextTry_ = 0;
        newNames_.emplace_back(before, now);
    });
}

void QV_AsyncChat::FollowNewName(Text before, Text now) {
    if (before.empty() || now.empty()) return;
    if (handler_) handler_->FollowNewName(before, now);
    else newNames_.emplace_back(before, now);
    OnNewNameEvent(before, now);
}

void QV_AsyncChat::OnJoined(ChatConnectionInfo info) {
    const bool isNamed = !info.auth.nick.empty();
    // Other players write to the nick "user-NAME-", so the player needs that one.
    IrcUser me = IrcUser::Of(isNamed ? IrcUser{info.auth.nick, "", ""}.UserName() : Player()->userName);
    // Doesn't connect under a nick that isn't the player's, because nobody would know the player by it.
    if (info.server.empty()) return Log::Warn("Online", "the chat's address is missing");
    if (!QV_AsyncMultiplayer::IsMatched(me.UserName(), Player()->userName))
        return Log::Warn("Online", "the chat knows the player as {}", me.UserName());
    if (info.auth.username.empty() || info.auth.password.empty())
        return Log::Warn("Online", "the chat's address came without a name or a password");
    info.auth.nick = me.Nick;
    std::string clan = AllianceOfPlayer(*Player());
    std::vector<std::string> own{
        fmt::format("#Alias{}{}", engine::Replace(QV_ServerLayer::QV_GameName, " ", ""), Player()->ob_id)};
    if (!clan.empty()) own.push_back("#" + clan);
    for (const std::string& room : own)
        if (!std::ranges::count(info.channels, room)) info.channels.push_back(room);
    std::erase(info.channels, "#" + QV_ServerLayer::AppId);  // the room for everybody, which the game doesn't use
    if (!handler_) handler_ = std::make_unique<QV_ChatHandler>(clan);
    for (auto& [before, now] : std::exchange(newNames_, {})) handler_->FollowNewName(before, now);
    handler_->Connect(info);
    OnJoinChatServerSuccessEvent(handler_->ChatChannelsConnected());
}

void QV_AsyncChat::Paused(bool paused) {
    if (handler_) handler_->HandleApplicationPause(paused);
}

void QV_AsyncChat::Ring(Text userName) {
    if (IsConnected()) Instance->handler_->SendNotificationRefresh(userName);
    else if (Instance && !std::ranges::count(Instance->toRing_, userName)) Instance->toRing_.push_back(userName);
}

bool QV_AsyncChat::SendChatMessage(const Ptr<QV_ChatChannel>& channel, Text message) {
    return isPlayerValid() && handler_ && handler_->SendMessage(channel, message);
}
bool QV_AsyncChat::SendChatMessage(Text userName, Text displayName, Text message) {
    return isPlayerValid() && handler_ && !Player()->IsMatched(userName) &&
           handler_->SendPrivateMessage(userName, displayName, message);
}
