/*
 * Connects the game's chat rooms to an IrcClient. Connect replaces the client and subscribes to
 * its events, which then change the rooms in chatChannels_ and who is online there. The rooms in
 * wanted_ are joined once the login is complete, so they can be asked for while there is no
 * connection. Changes are mostly collected in flags and lists, and Update hands them to
 * QV_AsyncChat; it has to run regularly, also to drive the client's own time limits.
 */
#include "online/chat/QV_ChatHandler.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "online/chat/IrcClient.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncSavedData.h"

// Seconds after sentAt_ during which IsAvailable says no.
constexpr double CoolDown = 2;

QV_ChatHandler::QV_ChatHandler(std::string clanId) : clanId_(std::move(clanId)) {
    // The count of messages starts with the time, so that no number of an earlier run comes again.
    sentCount_ = std::uint64_t(GameClock::Seconds());
    // The game clock's time at which Time::Unscaled was 0: with 1000 on the clock after 40
    // seconds, this is 960.
    clockStart_ = GameClock::Seconds() - std::int64_t(Time::Unscaled());
    // AskWhetherHere uses the private channel without a null check, so it has to exist from the
    // start.
    chatChannels_.push_back(Make<QV_ChatChannel>(QV_ChatChannel::Private, Type::UserToUser));
    LoadSaved();
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(this, [this](auto&&) { LoadSaved(); });
    QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent.Add(this, &QV_ChatHandler::HaveSaved);
}
QV_ChatHandler::~QV_ChatHandler() {
    // A time above 0 means that a save is still due. It is done now, because no further Update
    // will come.
    if (savePrivateAt_ > 0) SavePrivateMessages();
    ExpireMark();
}

void QV_ChatHandler::Connect(const ChatConnectionInfo& info) {
    // The old client takes its leave in its destructor, before the new one logs in with what may
    // be the same nick.
    client_.reset();
    historyAnswers_ = 0, isServerFull_ = isThrottled_ = false;
    wanted_ = info.channels;
    auto& [username, password, nick] = info.auth;
    // Without a nick of its own, the user name serves as both nick and user field.
    client_ = std::make_unique<IrcClient>(info.server, IrcUser{nick.empty() ? username : nick, username, ""}, password);
    client_->ConnectionComplete.Add(this, &QV_ChatHandler::OnConnectionComplete);
    client_->NickInUse.Add(this, &QV_ChatHandler::OnNickExists);
    client_->NetworkError.Add(this, [this](const std::string& why) {
        Log::Warn("Chat", "the connection is gone: {}", why);
        // The reason can be the server's own ERROR text, so these words are looked for as they
        // stand, with upper and lower case as written. Both flags keep their value until the next
        // error or Connect.
        isServerFull_ = why.find("server is full") != why.npos;
        isThrottled_ = why.find("Throttled") != why.npos;
        // Without a connection nobody counts as online. The messages stay.
        for (auto& channel : chatChannels_) channel->usersOnline.clear(), Refreshed(channel);
    });
    client_->MessageReceived.Add(this, &QV_ChatHandler::OnMessage);
    client_->ChannelListReceived.Add(this, &QV_ChatHandler::OnChannelList);
    client_->UserJoinedChannel.Add(this, &QV_ChatHandler::OnJoined);
    client_->UserPartedChannel.Add(this, [this](const IrcChannel& room, const IrcUser& user) { OnLeft(room, user); });
    client_->UserQuit.Add(this, [this](const IrcUser& user) {
        for (auto& channel : chatChannels_) CheckWhetherGone(channel, user);
    });
    // Comes last, so that the listeners are in place before anything can happen on the connection.
    client_->ConnectAsync();
}

bool QV_ChatHandler::IsConnected() const { return client_ && client_->IsConnected(); }
bool QV_ChatHandler::IsConnecting() const { return client_ && client_->IsConnecting(); }
std::string QV_ChatHandler::Nick() const { return IsConnected() ? client_->User().Nick : ""; }
bool QV_ChatHandler::IsAvailable() const { return IsConnected() && Time::Unscaled() - sentAt_ >= CoolDown; }

void QV_ChatHandler::OnConnectionComplete() {
    // Runs over a copy, because JoinChatChannel may add to wanted_: an entry "Lobby" without "#"
    // adds "#Lobby".
    for (const std::string& room : std::vector<std::string>(wanted_)) JoinChatChannel(room);
    SendAgain(GetChannel(Type::UserToUser));
    AskWhatWasLeft();
}

// Tries another nick. The player is also connected on another device, or the server hasn't noticed yet that the last
// connection is dead.
void QV_ChatHandler::OnNickExists() {
    // Each refusal leads to the next number, from 0 to 99 and then from 0 again. "user-Ana-" is
    // followed by "user-Ana_alias_0-", then "user-Ana_alias_1-". A nick that isn't a player's has
    // no alias; then nothing is sent, and the client's login time runs out.
    std::string alias = client_->User().AliasNick(aliasCount_++ % IrcUser::MostDevices);
    if (!alias.empty()) client_->Nick(alias);
}

void QV_ChatHandler::HandleApplicationPause(bool paused) {
    paused_ = paused;
    SendStatus();
}

void QV_ChatHandler::HandleNetworkBack() {
    // A connection that died meanwhile is noticed about 20 seconds after the next ping, instead of
    // after 80 seconds of silence.
    if (client_) client_->CheckConnection();
}

static std::string RoomName(const std::string& name) { return name.starts_with('#') ? name : "#" + name; }

Ptr<QV_ChatChannel> QV_ChatHandler::GetChannel(const std::string& name) const {
    auto found = std::ranges::find(chatChannels_, RoomName(name), [](auto& channel) { return channel->name; });
    return found == chatChannels_.end() ? nullptr : *found;
}
// Gives the first room of this type. There can be several of type Group, so use the name for
// those.
Ptr<QV_ChatChannel> QV_ChatHandler::GetChannel(Type type) const {
    auto found = std::ranges::find(chatChannels_, type, [](auto& channel) { return channel->channelType; });
    return found == chatChannels_.end() ? nullptr : *found;
}

void QV_ChatHandler::JoinChatChannel(const std::string& name) {
    std::string room = RoomName(name);
    if (!GetChannel(room)) {
        // With the clan id "77", the room "#77" is the clan's. Without a clan, no room gets this
        // type.
        bool isClan = !clanId_.empty() && room == "#" + clanId_;
        Type type = isClan ? Type::Clan : room.starts_with("#Alias") ? Type::Alias : Type::Group;
        chatChannels_.push_back(Make<QV_ChatChannel>(room, type));
    }
    // Remembered even without a connection; OnConnectionComplete joins the room later.
    if (!std::ranges::count(wanted_, room)) wanted_.push_back(room);
    if (IsConnected()) client_->JoinChannel(room);
}
void QV_ChatHandler::LeaveChatChannel(const std::string& name) {
    std::string room = RoomName(name);
    // Forgotten here as well, or the next login would join the room again.
    std::erase(wanted_, room);
    std::erase_if(chatChannels_, [&](auto& channel) { return channel->name == room; });
}

void QV_ChatHandler::OnJoined(const IrcChannel& room, const IrcUser& user) {
    auto channel = GetChannel(room.Name);
    if (!channel) return;
    SetOnline(channel, user.UserName(), true);
    if (channel->channelType == Type::Clan) OnCameToAlliance(user.UserName());
}

// If the server has removed the player's own connection from the room, the game leaves the room, too.
void QV_ChatHandler::OnLeft(const IrcChannel& room, const IrcUser& user) {
    if (user.Nick == client_->User().Nick) return LeaveChatChannel(room.Name);
    if (auto channel = GetChannel(room.Name)) CheckWhetherGone(channel, user);
}

// A player can be in a room with several connections under alias nicks. The client has already
// removed the one that left, so the player goes offline here if no remaining nick has the same
// user name. When "user-Ana_alias_0-" leaves and "user-Ana-" stays, Ana is still online.
void QV_ChatHandler::CheckWhetherGone(const Ptr<QV_ChatChannel>& channel, const IrcUser& user) {
    if (!channel->HasUser(user.UserName())) return;
    const IrcChannel* room = client_->Channel(channel->name);
    // Without such a room on the connection there is no list of users to look at, so the server is
    // asked about the player.
    if (!room) return AskWhetherHere(user.UserName());
    if (!std::ranges::count(room->Users, user.UserName(), &IrcUser::UserName))
        SetOnline(channel, user.UserName(), false);
}

void QV_ChatHandler::OnChannelList(const IrcChannel& room) {
    auto channel = GetChannel(room.Name);
    if (!channel) return;
    // The server's list is complete at this point, so it replaces the old one. The channel's own
    // SetOnline is used to leave offlineSent_ alone, and one Refreshed covers all users.
    channel->usersOnline.clear();
    for (const IrcUser& user : room.Users) channel->SetOnline(user.UserName(), true);
    Refreshed(channel);
    if (channel->channelType == Type::Clan) AskStatus();
    if (channel->channelType == Type::Alias) LookForOtherDevices(room);
    if (channel->channelType != Type::Alias) RequestHistory(*channel);
    SendAgain(channel);
}

void QV_ChatHandler::Refreshed(const Ptr<QV_ChatChannel>& channel) {
    // Holds a channel once, however often it changes before the next Update.
    if (!std::ranges::count(refreshed_, channel)) refreshed_.push_back(channel);
}
void QV_ChatHandler::SetOnline(const Ptr<QV_ChatChannel>& channel, const std::string& userName, bool online) {
    // A user who comes online gets the messages that were left. After that, as many may be left for this user as at
    // first.
    if (online) offlineSent_.erase(userName);
    if (!channel->SetOnline(userName, online)) return;
    Refreshed(channel);
}

bool QV_ChatHandler::IsUserConnected(const std::string& userName) const {
    return IsConnected() && std::ranges::any_of(chatChannels_, [&](auto& room) { return room->HasUser(userName); });
}

void QV_ChatHandler::AskWhetherHere(const std::string& userName, const Callback<>& known) {
    if (IsConnected())
        client_->ISON(IrcUser::Of(userName).Nick, {this, [=, this](bool isHere) {
                                                       SetOnline(GetChannel(Type::UserToUser), userName, isHere);
                                                       known();
                                                   }});
}

void QV_ChatHandler::Update() {
    if (client_) client_->Update();
    FollowClock();
    // The flags are cleared before the calls, so each is acted on once, and one that is set again
    // during a call waits for the next Update.
    if (std::exchange(owesStatus_, false)) SendStatus();
    ForgetOldPrivate();
    AnswerOtherDevice();
    if (std::exchange(hasAsked_, false)) QV_AsyncChat::OnChatOtherDeviceAsked();
    if (std::exchange(isSecondDevice_, false)) QV_AsyncChat::OnChatMultipleConnectionFound();
    if (std::exchange(hasSavedThere_, false)) QV_AsyncChat::OnChatOtherDeviceSaved();
    if (savePrivateAt_ > 0 && Time::Unscaled() > savePrivateAt_) SavePrivateMessages();
    // The list is swapped out first. Channels that change while the listeners run are collected
    // for the next Update.
    if (auto changed = std::exchange(refreshed_, {}); !changed.empty())
        QV_AsyncChat::OnChatChannelsRefreshedEvent(changed);
    ActOnNotices();
    // Also works on a list that was taken out, so a listener can cause new entries in heard_
    // without disturbing the loop.
    for (auto& channel : std::exchange(heard_, {})) QV_AsyncChat::OnChatMessageReceivedEvent(channel);
}
