/*
 * Holds one connection to an IRC server and mirrors the users of the rooms the client is in.
 * ConnectAsync opens the connection, OnOpened logs in, and each received line goes through OnLine
 * to Handle, which updates the rooms and raises the events. Callbacks wait in sent_ and questions_
 * until the matching answer comes. Quit, errors and timeouts all end in OnClosed, which drops this
 * state. Update has to run regularly, because the time limits are checked there.
 */
#include "online/chat/IrcClient.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/TcpLines.h"
#include "engine/scene/Time.h"

static auto WithNick(const std::string& nick) {
    return [&nick](const IrcUser& user) { return user.Nick == nick; };
}
// An entry without a user field, such as OnNames makes, doesn't replace a known one, so what a
// JOIN told about the user is kept.
void IrcChannel::Add(const IrcUser& user) {
    auto known = std::ranges::find_if(Users, WithNick(user.Nick));
    if (known == Users.end()) Users.push_back(user);
    else if (!user.User.empty()) *known = user;
}
void IrcChannel::Remove(const std::string& nick) { std::erase_if(Users, WithNick(nick)); }

IrcClient::IrcClient(const std::string& serverAddress, IrcUser user, std::string password)
    : password_(std::move(password)), user_(std::move(user)) {
    std::vector<std::string> parts = Split(serverAddress, ':');
    host_ = parts[0];
    // A port that can't be read becomes -1 and fails the range check below.
    if (parts.size() == 2) port_ = ParseInt(parts[1], -1);
    if (host_.empty() || parts.size() > 2 || port_ < 1 || port_ > 65535)
        throw std::invalid_argument("Server address is not in correct format ('hostname:port')");
}
IrcClient::~IrcClient() {
    ExpireMark();
    Quit("Leaving");
}

void IrcClient::ConnectAsync() {
    if (lines_) return;
    heard_ = begun_ = Time::Wall(), asked_ = 0;
    lines_ = std::make_unique<engine::TcpLines>(host_, port_);
    lines_->OnOpened.Add(this, &IrcClient::OnOpened);
    lines_->OnLine.Add(this, &IrcClient::OnLine);
    lines_->OnClosed.Add(this, &IrcClient::OnClosed);
}

void IrcClient::OnOpened() {
    // IRC expects the password before NICK and USER.
    if (!password_.empty()) Send("PASS " + password_);
    Send("NICK " + user_.Nick);
    Send(fmt::format("USER {} hostname servername :{}", user_.User, user_.User));
}

void IrcClient::Quit(const std::string& reason) {
    if (!lines_) return;
    Send("QUIT :" + reason);
    // The empty reason marks a wanted end, so NetworkError isn't raised.
    OnClosed("");
}

void IrcClient::OnClosed(const std::string& why) {
    bool broke = !why.empty();
    // All state is cleared before NetworkError is raised. A listener can therefore call
    // ConnectAsync at once, which would do nothing while lines_ is still set. Waiting callbacks
    // are dropped without a call.
    lines_.reset();
    registered_ = false;
    channels_.clear(), sent_.clear(), questions_.clear();
    if (broke) NetworkError(why);
}

static constexpr double SilenceBeforePing = 60;

// A server that says nothing for a minute gets a ping. If it stays silent, the connection is dead.
void IrcClient::Update() {
    constexpr double AnswerTime = 20, LoginTime = 50;
    if (!lines_) return;
    double now = Time::Wall(), silent = now - heard_;
    if (!registered_ && now - begun_ > LoginTime) return OnClosed("the server lets nobody in");
    if (registered_ && silent > SilenceBeforePing + AnswerTime) return OnClosed("the server is silent");
    // After a ping, asked_ is later than heard_, so one silence causes one ping. It goes out after
    // 60 seconds, and the connection ends after 80 unless any line arrives.
    if (registered_ && silent > SilenceBeforePing && asked_ < heard_) asked_ = now, Send("PING :alive");
}

void IrcClient::CheckConnection() {
    // Pretends that the silence has already lasted 60 seconds. If the last line came at 100 and
    // this runs at 110, heard_ becomes 50, the next Update pings, and the connection is given up
    // after 130. The minimum keeps a silence that is already longer.
    if (registered_) heard_ = std::min(heard_, Time::Wall() - SilenceBeforePing), asked_ = 0;
}

// Refuses text with a line break: it could smuggle in a command of its own.
void IrcClient::Send(const std::string& line) {
    // The explicit length 3 keeps the zero character in the set; without it, the text would end
    // there.
    if (line.find_first_of(std::string_view("\r\n\0", 3)) != line.npos)
        throw std::invalid_argument("Illegal characters are present in message.");
    if (lines_) lines_->Send(line);
}

void IrcClient::JoinChannel(const std::string& channel) {
    if (!Channel(channel)) Send("JOIN " + channel);
}
void IrcClient::Nick(const std::string& newNick) {
    user_.Nick = newNick;
    Send("NICK " + newNick);
}
void IrcClient::SendMessage(const std::string& text, const std::string& to, Callback<bool> arrived) {
    Send(fmt::format("PRIVMSG {} :{}", to, text));
    if (!arrived) return;
    // Each text gets its own token, "sent-1", "sent-2" and so on, by which OnPong finds it again.
    sent_.push_back({fmt::format("sent-{}", ++sentCount_), to, std::move(arrived)});
    // The server answers in order, so it has handled the text when the answer comes.
    Send("PING :" + sent_.back().token);
}
void IrcClient::ISON(const std::string& nick, Callback<bool> answer) {
    questions_.push_back({nick, std::move(answer)});
    // An ISON answer lists just those who are present, so an empty one doesn't tell whom it is
    // about. Questions are therefore sent one at a time, and Handle sends the next when an answer
    // arrives.
    if (questions_.size() == 1) Send("ISON " + nick);
}

// The pointer leads into channels_ and must not be kept, since adding or removing a room can
// invalidate it.
IrcChannel* IrcClient::Channel(const std::string& name) {
    auto found = std::ranges::find_if(
        channels_, [&](const IrcChannel& channel) { return engine::EqualsIgnoreCase(channel.Name, name); });
    return found == channels_.end() ? nullptr : &*found;
}

void IrcClient::OnLine(const std::string& line) {
    // Even a line that can't be read proves that the connection is alive.
    heard_ = Time::Wall();
    if (auto message = IrcMessage::Parse(line)) Handle(*message);
    else if (!line.empty()) Log::Warn("Chat", "the server said what nobody understands");
}

// Ignores messages that the game doesn't need, such as the greeting's text, topics, modes and ban lists.
void IrcClient::Handle(const IrcMessage& message) {
    const std::string& command = message.Command;
    IrcUser who = IrcUser::Parse(message.Prefix);
    if (command == "PRIVMSG") return MessageReceived(who, message.At(0), message.At(1));
    if (command == "PING") return Send("PONG :" + message.At(0));
    // Servers may put their own name before the token, so the last parameter counts.
    if (command == "PONG") return OnPong(message.Parameters.empty() ? "" : message.Parameters.back());
    if (command == "JOIN") return OnJoin(who, message.At(0));
    if (command == "PART") return OnLeft(message.At(0), who);
    // The prefix names the user who kicks. The one who has to go is the second parameter.
    if (command == "KICK") return OnLeft(message.At(0), {message.At(1), "", ""});
    if (command == "NICK") return OnNick(who, message.At(0));
    if (command == "QUIT") return OnQuit(who);
    if (command == "353") return OnNames(message);
    if (command == "401" || command == "404" || command == "473") return OnNobody(message.At(1));
    if (command == "433" || command == "436") return NickInUse();
    // An empty reason would look like a wanted end to OnClosed and hide the error, hence the
    // substitute.
    if (command == "ERROR") return OnClosed(message.At(0).empty() ? "refused" : message.At(0));
    if (command == "366") {
        if (IrcChannel* channel = Channel(message.At(1))) ChannelListReceived(*channel);
    } else if (command == "303" && !questions_.empty()) {
        Question asked = std::move(questions_.front());
        // The queue is brought up to date before the callback runs, because the callback may call
        // ISON again.
        questions_.erase(questions_.begin());
        if (!questions_.empty()) Send("ISON " + questions_.front().nick);
        asked.answer(!Trim(message.At(1)).empty());
    } else if ((command == "376" || command == "422") && !registered_) {
        registered_ = true;
        ConnectionComplete();
    }
}

void IrcClient::OnPong(const std::string& token) {
    auto sent = std::ranges::find(sent_, token, &Sent::token);
    if (sent == sent_.end()) return;
    // Taken out of the list before the call, because the callback may send another text and so
    // change sent_.
    const Sent text = std::move(*sent);
    sent_.erase(sent);
    text.arrived(text.isHeard);
}
// Notes that a text to `nick`, a user or a room, can't be delivered.
void IrcClient::OnNobody(const std::string& nick) {
    // The error comes before the PONG for the same text. It marks the oldest unmarked text to this
    // receiver, and OnPong then reports false.
    auto sent = std::ranges::find_if(sent_, [&](const Sent& text) { return text.isHeard && text.to == nick; });
    if (sent != sent_.end()) sent->isHeard = false;
}

void IrcClient::OnJoin(const IrcUser& who, const std::string& name) {
    if (who.Nick == user_.Nick) {
        // The server's own view of the client replaces the local one, including the host name.
        // Rooms are created on the client's own JOIN and nowhere else.
        user_ = who;
        if (!Channel(name)) channels_.push_back({name, {}});
    }
    IrcChannel* channel = Channel(name);
    if (!channel) return;
    channel->Add(who);
    UserJoinedChannel(*channel, who);
}
void IrcClient::OnLeft(const std::string& name, const IrcUser& who) {
    IrcChannel* channel = Channel(name);
    if (!channel) return;
    channel->Remove(who.Nick);
    // The copy keeps the room valid for the listeners after it is erased from channels_.
    IrcChannel left = *channel;
    if (who.Nick == user_.Nick) std::erase_if(channels_, [&](auto& each) { return each.Name == left.Name; });
    UserPartedChannel(left, who);
}
void IrcClient::OnNames(const IrcMessage& message) {
    IrcChannel* channel = Channel(message.At(2));
    if (!channel) return;
    for (const std::string& name : Split(message.At(3), ' ')) {
        // "@user-Ana-" becomes "user-Ana-". Empty pieces and pieces made of marks alone are
        // skipped.
        std::size_t sign = name.find_first_not_of("@+%&~");  // marks of the user's rank in the room
        if (sign != name.npos) channel->Add({name.substr(sign), "", ""});
    }
}
void IrcClient::OnNick(const IrcUser& who, const std::string& nick) {
    if (who.Nick == user_.Nick) user_.Nick = nick;
    for (IrcChannel& channel : channels_)
        for (IrcUser& user : channel.Users)
            if (user.Nick == who.Nick) user.Nick = nick;
}
void IrcClient::OnQuit(const IrcUser& who) {
    if (who.Nick == user_.Nick) return;
    // The user is gone from the rooms before UserQuit is raised, so listeners can look there for
    // other connections of the same player.
    for (IrcChannel& channel : channels_) channel.Remove(who.Nick);
    UserQuit(who);
}
