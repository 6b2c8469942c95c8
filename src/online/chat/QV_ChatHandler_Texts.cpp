// Messages that players read. On the wire, each stands between marks, behind its sender's message count. A private
// message ends with the receiver's names.
#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/chat/ChatMarks.h"
#include "online/chat/IrcClient.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"

// Counts bytes, not characters: text of up to IrcClient::LongestText bytes comes back unchanged.
std::string QV_ChatHandler::Cut(std::string text) {
    std::size_t end = IrcClient::LongestText;
    // This return also keeps text[end] below in range, since from here on the text is longer than
    // end.
    if (text.size() <= end) return text;
    while (end > 0 && (text[end] & 0xC0) == 0x80) --end;  // never cuts a character in two
    // If the limit were 10 and a two-byte character filled bytes 9 and 10, end would step back to
    // 9 and the whole character would go.
    text.resize(end);
    return text;
}

// Removes control characters, and those that could be taken for marks.
static std::string Clean(std::string text) {
    // Must come before the erasing below, which would strip the angle brackets and leave the bare
    // word in the text.
    text = engine::Replace(text, "<censored>", QV_ServerLayer::ProfanityReplaceBy);
    // Where char is signed, the bytes of non-ASCII characters are negative, so without the test
    // for sign >= 0 they would count as control characters and be erased.
    std::erase_if(text,
                  [](char sign) { return sign == '<' || sign == '>' || (sign >= 0 && sign < 32) || sign == 127; });
    // Reading the server's history would turn this mark into a blank, too.
    text = engine::Replace(text, ChatMarks::HistoryField, " ");
    // Trims after cutting, so a blank left at the new end goes too. The result may be empty, which
    // the send methods check for.
    return Trim(QV_ChatHandler::Cut(text));
}

// The id joins sender, time and count, as in "ann|1000|3". Wrap depends on the count standing
// last.
static Ptr<QV_ChatMessage> NewMessage(const std::string& from, const std::string& displayName, std::int64_t time,
                                      const std::string& count) {
    auto message = Make<QV_ChatMessage>();
    message->fromName = from;
    message->displayName = displayName.empty() ? from : displayName;
    message->timeStampSec = time;
    message->id = fmt::format("{}|{}|{}", from, time, count);
    return message;
}

// Uses up a number of sentCount_ with each call, so the send methods refuse unusable text before
// they call it.
Ptr<QV_ChatMessage> QV_ChatHandler::OwnMessage(const std::string& text) {
    using S = QV_AsyncMultiplayer;
    std::string shown = S::Instance && S::Instance->player ? S::Instance->player->name : S::userName;
    auto message = NewMessage(S::userName, Clean(shown), GameClock::Seconds(), std::to_string(sentCount_++));
    message->message = Clean(text);
    sentAt_ = Time::Unscaled();
    return message;
}
// Takes the count back out of the id: "ann|1000|3" gives "3". The receiver's names follow the end
// mark, where Receive cuts them off.
static std::string Wrap(const QV_ChatMessage& message) {
    std::string count = message.id.substr(message.id.rfind('|') + 1);
    std::string wire = ChatMarks::Text + count + ChatMarks::Count + message.message + ChatMarks::TextEnd;
    if (!message.toName.empty()) wire += ChatMarks::To + message.toName + ChatMarks::To + message.toDisplayName;
    return wire;
}

// If the connection breaks before the message has arrived, it is sent again.
void QV_ChatHandler::Send(const Outgoing& text) {
    // SendAgain passes in messages that are already waiting, so this check keeps them from being
    // listed twice.
    if (!std::ranges::count(outgoing_, text.message, &Outgoing::message)) outgoing_.push_back(text);
    // Captures a copy of text, because the answer may come after the caller's Outgoing is gone.
    auto done = [=, this] {
        std::erase_if(outgoing_, [&](const Outgoing& each) { return each.message == text.message; });
    };
    // Leaves outgoing_ before it enters the room, because TextsIn joins both lists and would show
    // the message twice in between.
    auto arrived = [=, this] { done(), Add(text.channel, text.message); };
    const std::string& to = text.message->toName;
    if (to.empty())
        return client_->SendMessage(Wrap(*text.message), text.channel->name, {this, [arrived](bool isHeard) {
                                                                                  // A room message that was not heard stays in
                                                                                  // outgoing_, where SendAgain finds it.
                                                                                  if (isHeard) arrived();
                                                                              }});
    // A private message that can't be left offline either is given up: it leaves outgoing_ and the
    // failure is reported.
    auto left = [=](bool isLeft) {
        if (isLeft) arrived();
        else done(), QV_AsyncChat::OnChatMessageSentFailureEvent(text.message->toName);
    };
    // Reached with false in two ways: the receiver's nick is not online, or the message sent to it
    // was not heard. Both lead to an offline message.
    auto answered = [=, this](bool isThere) {
        if (isThere) arrived();
        else LeaveOfflineMessage(*text.message, {this, left});
    };
    std::string nick = IrcUser::Of(to).Nick;
    client_->ISON(nick, {this, [=, this](bool isThere) {
                             if (isThere) client_->SendMessage(Wrap(*text.message), nick, {this, answered});
                             else answered(false);
                         }});
}
void QV_ChatHandler::SendAgain(const Ptr<QV_ChatChannel>& channel) {
    // Loops over a copy, because Send and its callbacks change outgoing_.
    for (const Outgoing& text : std::vector<Outgoing>(outgoing_))
        if (text.channel == channel) Send(text);
}

// Own messages enter room.messages only on arrival, so those still waiting are added at the end.
List<QV_ChatMessage> QV_ChatHandler::TextsIn(const QV_ChatChannel& room) const {
    List<QV_ChatMessage> texts = room.messages;
    for (const Outgoing& text : outgoing_)
        if (text.channel.Get() == &room) texts.push_back(text.message);
    return texts;
}

bool QV_ChatHandler::SendMessage(const Ptr<QV_ChatChannel>& channel, const std::string& text) {
    // The private channel is refused because this method has no receiver to name.
    if (!channel || channel->channelType == Type::UserToUser || !IsAvailable() || Clean(text).empty()) return false;
    Send({channel, OwnMessage(text)});
    // Means that sending has begun, not that the message has arrived.
    return true;
}
bool QV_ChatHandler::SendPrivateMessage(const std::string& userName, const std::string& displayName,
                                        const std::string& text) {
    if (userName.empty() || !IsAvailable() || Clean(text).empty()) return false;
    Ptr<QV_ChatMessage> message = OwnMessage(text);
    message->msgType = Type::UserToUser;  // set now, because the message may be saved before it is in a room
    // A filled toName makes Send take the private way and Wrap add the receiver's names.
    message->toName = userName, message->toDisplayName = Clean(displayName);
    Send({GetChannel(Type::UserToUser), message});
    return true;
}

// The same account under a different nick is another device of the player; the same nick is this
// connection.
bool QV_ChatHandler::IsOtherDevice(const IrcUser& from) const {
    const IrcUser& me = client_->User();
    return from.IsSameAccount(me) && from.Nick != me.Nick;
}

void QV_ChatHandler::OnMessage(const IrcUser& from, const std::string& to, const std::string& text) {
    if (from.Nick == "history") return OnHistory(text);
    // A target without '#' is not a room, so the message is private.
    Ptr<QV_ChatChannel> channel = to.starts_with('#') ? GetChannel(to) : GetChannel(Type::UserToUser);
    if (!channel || from.UserName().empty() || IsBanned(from.UserName())) return;
    // Notices branch off here, because Receive ignores whatever doesn't start with
    // ChatMarks::Text.
    if (text.starts_with(ChatMarks::Silent)) return OnNotice(channel, from, text);
    if (IsOtherDevice(from)) AskOtherDevice();
    Receive(channel, from, text, GameClock::Seconds(), false);
    SetOnline(channel, from.UserName(), true);
}

void QV_ChatHandler::Receive(const Ptr<QV_ChatChannel>& channel, const IrcUser& from, std::string text,
                             std::int64_t time, bool isHistory) {
    // The server's history may hold a message that was cut off. It is ignored.
    if (!text.starts_with(ChatMarks::Text) || (isHistory && !text.ends_with(ChatMarks::TextEnd))) return;
    text = text.substr(ChatMarks::Text.size());
    // Also drops the receiver's names. If a live message lacks the end mark, find gives npos and
    // the whole rest is kept.
    text = text.substr(0, text.find(ChatMarks::TextEnd));
    // From "3", the count mark and "hi" come the count "3" and the text "hi". Without the mark,
    // everything is text and the id ends in an empty count.
    std::size_t count = text.find(ChatMarks::Count);
    bool counts = count != text.npos;
    auto message =
        NewMessage(from.UserName(), Clean(from.DisplayName()), time, counts ? Clean(text.substr(0, count)) : "");
    message->message = Clean(counts ? text.substr(count + ChatMarks::Count.size()) : text);
    if (channel->channelType == Type::UserToUser)
        message->toName = message->toDisplayName = QV_AsyncMultiplayer::userName;
    message->bHistory = isHistory;
    // Live messages of others are always new, own ones never. With a room read until 500, a
    // history message of 500 is old and one of 501 is new.
    message->bIsNew = !message->IsMine() && (!isHistory || time > ReadUntil(*channel));
    Add(channel, message);
    if (isHistory) FindLastRead(*channel, *message);
}

void QV_ChatHandler::Add(const Ptr<QV_ChatChannel>& channel, const Ptr<QV_ChatMessage>& message) {
    message->msgType = channel->channelType;
    // If the channel refuses the message, heard_ stays as it is and nothing is saved.
    if (!channel->AddMessage(message)) return;
    if (!std::ranges::count(heard_, channel)) heard_.push_back(channel);
    if (channel->channelType == Type::UserToUser) SavePrivateSoon();
}
