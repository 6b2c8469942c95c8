// What is saved of the chat. A message for a player who is offline goes into that player's saved data.
#include <algorithm>
#include <ranges>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/chat/ChatMarks.h"
#include "online/chat/IrcClient.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/records/QV_Player.h"
#include "online/records/SavedDataKeys.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSavedData.h"

using Service = QV_AsyncMultiplayer;

constexpr const char *PrivateKey = "#LH#|#Private|0", *OfflineKey = QV_ChatMessage::OfflineKey, *BanKey = "ChatBanList";
constexpr int OfflineLimitPerUser = 2;

// The name of the setting that says until when the player has read a room's messages. It has the account's id, because
// the player's name may change.
static std::string ReadKey(const QV_ChatChannel& room) { return "ChatRead" + room.name + " " + Service::OB_ID(); }

static std::string LastReadKey(const QV_ChatChannel& room) { return "Last" + ReadKey(room); }
static std::string MarkOf(const QV_ChatMessage& text) {
    std::string count = text.id.substr(text.id.rfind('|') + 1);
    return std::to_string(std::hash<std::string>()(text.fromName + count + text.message));
}

// The time up to which the messages of a room count as read. Those from before the player joined the alliance do, too.
std::int64_t QV_ChatHandler::ReadUntil(const QV_ChatChannel& room) {
    if (!Settings::Has(ReadKey(room))) Settings::SetText(ReadKey(room), std::to_string(GameClock::Seconds()));
    std::int64_t joined = Service::isPlayerValid() ? Service::Player()->recentClanJoinedTimestamp : 0;
    return std::max(GameClock::Past(ParseLong(Settings::GetText(ReadKey(room)))), joined);
}

void QV_ChatHandler::HaveRead(QV_ChatChannel& channel, const std::string& partner) {
    bool wasNew = false;
    for (auto& message : channel.messages)
        if (partner.empty() || Service::IsMatched(message->Partner(), partner))
            wasNew |= std::exchange(message->bIsNew, false);
    if (!wasNew) return;
    if (channel.channelType == Type::UserToUser) return SavePrivateSoon();
    Settings::SetText(ReadKey(channel), std::to_string(GameClock::Seconds()));
    Settings::SetText(LastReadKey(channel), MarkOf(*channel.messages.back()));
}

// If `told` is the last message that the player has read, marks it and all earlier ones as read. Their times may not
// show this, because the server's clock may be ahead of the player's.
void QV_ChatHandler::FindLastRead(const QV_ChatChannel& room, const QV_ChatMessage& told) {
    if (MarkOf(told) != Settings::GetText(LastReadKey(room))) return;
    for (auto& message : room.messages)
        if (message->timeStampSec <= told.timeStampSec) message->bIsNew = false;
}

void QV_ChatHandler::RequestHistory(const QV_ChatChannel& channel) {
    ReadUntil(channel);
    const int limit = QV_ServerLayer::ChatHistoryLimit;
    std::string request = fmt::format("scrollback {} {}", channel.name, limit < 1 ? 5 : limit);
    if (std::int64_t before = QV_ServerLayer::ChatHistorySecondsBefore; before > 0)
        request += fmt::format(" since {}", GameClock::Seconds() - before);
    client_->SendMessage(request, "history");
}

// After the machine slept, the chat receives what it missed all at once, with the present time. So the game requests
// the rooms' history again, which has the right times.
void QV_ChatHandler::FollowClock() {
    constexpr std::int64_t Leap = 60;
    double now = Time::Unscaled();
    std::int64_t start = GameClock::Seconds() - std::int64_t(now);
    const std::int64_t before = std::exchange(clockStart_, start);
    if (std::abs(start - before) > Leap) {
        historyDue_ = {now, now + 10};
        HandleNetworkBack();
    }
    if (!IsConnected() || std::erase_if(historyDue_, [=](double due) { return due <= now; }) == 0) return;
    for (auto& channel : chatChannels_)
        if (channel->channelType == Type::Clan || channel->channelType == Type::Group) RequestHistory(*channel);
}

void QV_ChatHandler::OnHistory(const std::string& text) {
    if (text.starts_with("BEGINHIST")) return void(++historyAnswers_);
    if (historyAnswers_ < 1) return;
    if (text.starts_with("ENDHIST")) return void(--historyAnswers_);
    Fields fields = Split(text, ChatMarks::HistoryField);
    if (fields.size() < 4) return;
    Ptr<QV_ChatChannel> channel = GetChannel(fields[0]);
    IrcUser from = IrcUser::Parse(fields[1]);
    std::int64_t time = ParseLong(fields[2]);
    if (!channel || time < 1 || from.UserName().empty() || IsBanned(from.UserName())) return;
    fields.erase(fields.begin(), fields.begin() + 3);
    Receive(channel, from, engine::Join(fields, " "), time, true);
}

static std::int64_t AgeOf(const QV_ChatMessage& message) { return GameClock::Seconds() - message.timeStampSec; }
static bool IsOld(const QV_ChatMessage& message) {
    return AgeOf(message) > QV_ServerLayer::LocalChatHistoryExpirySeconds;
}

void QV_ChatHandler::ForgetOldPrivate() {
    const Ptr<QV_ChatChannel> channel = GetChannel(Type::UserToUser);
    if (std::erase_if(channel->messages, [](auto& text) { return IsOld(*text); }) > 0) heard_.push_back(channel);
}

void QV_ChatHandler::LoadSaved() {
    const TextMap& saved = QV_AsyncSavedData::Instance->SavedData();
    if (isBanListNew_) SaveBanList();
    else if (const std::string* banned = saved.Find(BanKey)) {
        banList_.clear();
        for (const std::string& nick : Split(*banned, '$')) banList_.push_back(IrcUser{nick, "", ""}.UserName());
        std::erase(banList_, "");
    }
    const Ptr<QV_ChatChannel> channel = GetChannel(Type::UserToUser);
    auto load = [&](const std::string& packed, bool isUnheard = false) {
        auto message = QV_ChatMessage::Unpack(packed);
        if (!message) return;
        if (isUnheard && IsBanned(message->fromName)) return;  // drops new messages of banned users; older ones stay
        message->bIsNew |= isUnheard;
        if (AgeOf(*message) < 0) message->timeStampSec = GameClock::Seconds();  // the sender's clock was ahead
        if (!IsOld(*message)) channel->AddMessage(message);
    };
    if (const std::string* own = saved.Find(PrivateKey))
        // The saved text begins with the newest message.
        for (auto& packed : Split(*own, '>') | std::views::reverse) load(packed);
    for (auto& [key, packed] : saved)
        if (key.starts_with(OfflineKey)) load(packed, true);
    const TextMap now = PackPrivate();
    if (channel->messages.empty() && now.size() == 1) return;
    QV_AsyncSavedData::Instance->Carry(now);
    heard_.push_back(channel);
}

void QV_ChatHandler::AskWhatWasLeft() {
    auto read = [this](auto& left) {
        if (left) QV_AsyncSavedData::Instance->Carry(left->Texts()), LoadSaved();
    };
    auto find = [=, this](auto& saved) {
        Fields keys = saved ? saved->keys.value_or(Fields()) : Fields();
        std::erase_if(keys, [](const std::string& key) {
            return !key.starts_with(OfflineKey) || QV_AsyncSavedData::Instance->SavedData().contains(key);
        });
        if (!keys.empty()) AskService(GetSavedData{Service::Me(), keys}, {this, read});
    };
    AskService(ListSavedDataKeys{Service::Me()}, {this, find});
}

void QV_ChatHandler::SavePrivateSoon() {
    constexpr double Seconds = 0.5;  // short, because the player may close the game right after a message
    if (savePrivateAt_ == 0) savePrivateAt_ = Time::Unscaled() + Seconds;
}
void QV_ChatHandler::SavePrivateMessages() {
    savePrivateAt_ = 0;
    if (Service::IsInitialized()) QV_AsyncSavedData::Instance->UpdatePlayerSavedData(PackPrivate());
}
TextMap QV_ChatHandler::PackPrivate() const {
    const List<QV_ChatMessage>& messages = GetChannel(Type::UserToUser)->messages;
    std::string packed;
    // Messages to keep: the newest, and as many before it as the limit says.
    int left = QV_ServerLayer::LocalChatHistoryLimit + 1;
    for (auto message = messages.rbegin(); message != messages.rend() && left-- > 0; ++message)
        if (!IsOld(**message)) packed += (*message)->Pack() + ">";
    TextMap changed{{PrivateKey, packed}};
    for (auto& [key, text] : QV_AsyncSavedData::Instance->SavedData())
        if (key.starts_with(OfflineKey) && !text.empty()) changed[key] = "";
    return changed;
}

bool QV_ChatHandler::HasEnoughToRead(const std::string& userName) const {
    const int* left = offlineSent_.Find(userName);
    return left && *left >= OfflineLimitPerUser && !IsUserConnected(userName);
}
void QV_ChatHandler::LeaveOfflineMessage(const QV_ChatMessage& message, const Callback<bool>& told) {
    const std::string to = message.toName;
    if (offlineSent_[to] >= OfflineLimitPerUser) return told(false);
    ++offlineSent_[to];
    auto answered = [=, this](auto& saved) {
        if (int& left = offlineSent_[to]; !saved && left > 0) --left;
        // After a lost answer, the message is sent again with the next connection.
        if (!saved.IsLost()) told(bool(saved));
    };
    AskService(UpdateSavedData{{"username", to}, TextMap{{OfflineKey + message.id, message.Pack()}}}, {this, answered});
}

void QV_ChatHandler::FollowNewName(const std::string& before, const std::string& now) {
    // Messages get the new name, because the server's history will have it, too.
    for (auto& channel : chatChannels_) {
        bool isKnown = false;
        auto follow = [&](std::string& name, std::string& shown) {
            if (Service::IsMatched(name, before)) name = shown = now, isKnown = true;
        };
        for (auto& text : channel->messages)
            follow(text->fromName, text->displayName), follow(text->toName, text->toDisplayName);
        if (isKnown && channel->channelType == Type::UserToUser) SavePrivateSoon(), heard_.push_back(channel);
    }
    for (std::string& banned : banList_)
        if (Service::IsMatched(banned, before)) banned = now, SaveBanList();
}

bool QV_ChatHandler::IsBanned(const std::string& userName) const {
    return std::ranges::any_of(banList_, [&](auto& banned) { return Service::IsMatched(banned, userName); });
}
bool QV_ChatHandler::BanUser(const std::string& userName) {
    if (userName.empty() || Service::IsMatched(userName, Service::userName) || IsBanned(userName)) return false;
    banList_.push_back(userName);
    return SaveBanList(), true;
}
bool QV_ChatHandler::UnbanUser(const std::string& userName) {
    bool wasBanned = std::erase_if(banList_, [&](auto& banned) { return Service::IsMatched(banned, userName); }) > 0;
    // After a ban is lifted, the rooms' history brings the messages that the player has missed.
    if (wasBanned) SaveBanList(), historyDue_.push_back(Time::Unscaled());
    return wasBanned;
}
std::string QV_ChatHandler::PackBanList() const {
    Fields nicks;
    for (const std::string& name : banList_) nicks.push_back(IrcUser::Of(name).Nick);
    return engine::Join(nicks, "$");
}
void QV_ChatHandler::SaveBanList() {
    isBanListNew_ = true;
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{BanKey, PackBanList()}});
}
void QV_ChatHandler::HaveSaved() {
    const std::string* saved = QV_AsyncSavedData::Instance->SavedData().Find(BanKey);
    isBanListNew_ = isBanListNew_ && (!saved || *saved != PackBanList());
}
