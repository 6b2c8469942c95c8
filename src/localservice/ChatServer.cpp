/*
 * Runs a small IRC server inside the service's process, for games that got a password from Invite.
 * One thread accepts connections, one thread per guest reads lines, and a postman thread wakes
 * every 250 ms for delayed answers, bot talk and pings. A guest's line goes through Serve to
 * Handle, which passes it to Introduce until LetIn accepts the login, and afterwards to Join,
 * Speak and the others. The threads share the state and the list of guests, and hold the service's
 * mutex while they work on them, but not while they wait for a connection or a line.
 */
#include "localservice/ChatServer.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <cstdlib>
#include <list>
#include <map>
#include <set>
#include <thread>

#include "engine/base/Dates.h"
#include "engine/base/Guid.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/net/Tcp.h"
#include "engine/scene/Time.h"
#include "localservice/ChatRooms.h"
#include "online/chat/ChatMarks.h"
#include "online/chat/IrcMessage.h"

namespace localservice {
namespace {

constexpr std::size_t LongestChatLine = 1024;
constexpr int MostGuests = 100;
constexpr int MostOfOnePlayer = 4;     // connections; keeps one player from using all `MostGuests`
constexpr std::size_t MostRooms = 30;  // that one connection can enter; bots may talk in each of them
constexpr double Patience = 5;         // seconds for logging in
constexpr int LinesASecond = 60;       // a client that sends more is disconnected

// The account for which a game chats, and the hash of that game's key.
struct ChatRight {
    std::string number, mark;
    bool operator==(const ChatRight&) const = default;
};

// One connection and what is known about it. `who` stays empty until LetIn accepts the login,
// which is what IsIn tests. The guest's thread holds a reference to this object, so the object
// must stay until that thread is joined.
struct Guest {
    explicit Guest(TcpConnection opened) : connection(std::move(opened)) {}
    void Say(const std::string& line) { (void)connection.WriteNow(line + "\r\n"); }
    bool IsIn() const { return !who.Nick.empty(); }

    TcpConnection connection;
    std::thread thread;
    std::atomic<bool> gone = false;
    std::string password;
    ChatRight right;
    IrcUser wanted, who;  // the name in the guest's login, and the name that the server gives the guest
    std::set<std::string> rooms;
    const double came = engine::Time::Wall();
    double heard = came, asked = 0;  // when the guest's last line came, and when the last ping was sent
    std::int64_t second = 0;
    int linesInSecond = 0, answers = 0;
};

}  // namespace

// The state and the mutex belong to the caller and must outlive the server. Accept and Serve lock
// the mutex themselves; the other methods expect that it is held.
struct ChatServer::Server {
    Server(State& serviceState, std::mutex& stateMutex, TcpListener opened)
        : state(serviceState), mutex(stateMutex), listener(std::move(opened)) {}

    void Accept();
    void Serve(Guest& guest);
    void Handle(Guest& guest, const IrcMessage& message);
    void Introduce(Guest& guest, const IrcMessage& message);
    void LetIn(Guest& guest);
    void MakeRoom();
    bool MayStay(const Guest& guest) const;  // false once the account no longer accepts the key of that guest's game
    void Rename(Guest& guest, const std::string& nick);
    void Join(Guest& guest, const std::string& room);
    void Leave(Guest& guest, const std::string& room);
    void LeaveForeignRooms(Guest& guest);
    void Speak(Guest& guest, const std::string& to, const std::string& text);
    void TellHistory(Guest& guest, const std::string& request);
    void Tell(const std::string& room, const std::string& line, const Guest* except);
    void Deliver();
    void TellNewTalk(const std::string& room);
    void AskWhoIsSilent();
    void WakeAfterLeap();
    void RingWhoHasMail();
    void Ring(Guest& guest);
    void SayAs(const std::string& number, const std::string& to, const std::string& text);
    Guest* WithNick(const std::string& nick);
    Guest* Reach(const std::string& nick);                   // finds a player, also under the nick of another device
    std::string BotWithNick(const std::string& nick) const;  // the bot's account number
    void Commit();
    template <class F>
    void Guard(F act);  // an error only ends this one action, not the game in whose process the service runs

    State& state;
    std::mutex& mutex;
    TcpListener listener;
    // A list keeps each guest at its address while others come and go, which the references in the
    // threads need. New guests go to the end, so the first match in a search is the oldest.
    std::list<Guest> guests;
    // Entries aren't removed, so a right must be checked with MayAct again when it is used.
    std::map<std::string, ChatRight> passwords;
    struct Answer {
        ChatLine line;
        std::string to;
    };
    std::vector<Answer> answers;
    std::int64_t talkedAt = 0, seenAt = 0;
    bool ends = false;
    std::condition_variable ended;
    std::thread door, postman;
};

ChatServer::ChatServer(State& state, std::mutex& mutex) {
    Result<TcpListener> listener = TcpListener::Open(0);
    if (!listener) throw std::runtime_error(listener.Error());
    server_ = std::make_unique<Server>(state, mutex, std::move(*listener));
    server_->door = std::thread([this] { server_->Accept(); });
    server_->postman = std::thread([this] {
        std::unique_lock lock(server_->mutex);
        // wait_for gives the mutex back while it waits and holds it again during Deliver.
        while (!server_->ended.wait_for(lock, std::chrono::milliseconds(250), [this] { return server_->ends; }))
            server_->Guard([this] { server_->Deliver(); });
    });
}
// Closing the connections and the listener ends the blocking reads and the wait in Accept. The
// door is joined before the loop over the guests, since Accept changes that list. The guests are
// joined without the mutex, because Serve needs it for its last steps and both sides would
// otherwise wait forever.
ChatServer::~ChatServer() {
    {
        std::lock_guard lock(server_->mutex);
        server_->ends = true;
        for (Guest& guest : server_->guests) guest.connection.Close();
    }
    server_->ended.notify_all();
    server_->listener.Close();
    server_->door.join(), server_->postman.join();
    for (Guest& guest : server_->guests) guest.thread.join();
}

// The same account and key get the same password again, so repeated calls don't make `passwords`
// grow. This takes no lock, so the caller must hold the mutex.
Json ChatServer::Invite(const std::string& number, const std::vector<std::string>& ids) {
    const ChatRight right{number, server_->state.Mark()};
    auto known = std::ranges::find(server_->passwords, right, [](auto& given) { return given.second; });
    if (known == server_->passwords.end()) known = server_->passwords.emplace(NewGuid(), right).first;
    IrcUser who = IrcUser::Parse(ChatName(server_->state, number));
    std::vector<std::string> own = OwnRooms(server_->state, number);
    // With alliance 7, the id "AllianceEventChat_7" adds the event room, while "7" adds nothing,
    // because OwnRooms has that room already.
    for (const std::string& id : ids)
        if (std::string room = "#" + id; MayEnter(server_->state, number, room) && !std::ranges::count(own, room))
            own.push_back(room);
    Json channels = Json::List();
    for (const std::string& room : own) channels.Add(room);
    return Json::Object(
        {{"server", "127.0.0.1:" + std::to_string(server_->listener.Port())},
         {"auth", Json::Object({{"username", who.User}, {"password", known->first}, {"nick", who.Nick}})},
         {"channels", channels}});
}

void ChatServer::Server::Accept() {
    while (Result<TcpConnection> opened = listener.Accept()) {
        std::lock_guard lock(mutex);
        // Threads must be joined before their guests are erased, because destroying a thread that
        // wasn't joined ends the process. Serve sets `gone` under the mutex as its last step, so
        // join has almost nothing to wait for.
        for (Guest& guest : guests)
            if (guest.gone) guest.thread.join();
        std::erase_if(guests, [](const Guest& guest) { return guest.gone.load(); });
        auto count = [this](bool areIn) {
            return std::ranges::count_if(guests, [=](auto& guest) { return guest.IsIn() == areIn; });
        };
        if (ends) continue;
        // Closes the oldest connection that hasn't logged in, so that such connections can't block the chat.
        if (count(false) >= MostGuests) std::ranges::find(guests, false, &Guest::IsIn)->connection.Close();
        Guest& guest = guests.emplace_back(std::move(*opened));
        try {
            guest.thread = std::thread([this, &guest] { Serve(guest); });
        } catch (const std::system_error&) {
            guests.pop_back();  // the machine has no thread left for this guest
        }
    }
}

// Runs on the guest's own thread. It waits for a line without the mutex and locks it for that line
// alone, so a silent guest holds nobody up.
void ChatServer::Server::Serve(Guest& guest) {
    while (Result<std::string> line = guest.connection.ReadLine(LongestChatLine)) {
        std::lock_guard lock(mutex);
        std::int64_t now = DateTime::Now().UnixSeconds();
        guest.linesInSecond = now == guest.second ? guest.linesInSecond + 1 : 0, guest.second = now;
        if (ends || guest.linesInSecond > LinesASecond || !MayStay(guest)) break;
        guest.heard = engine::Time::Wall();
        Guard([&] {
            Moment then(state, state.now());
            if (auto message = IrcMessage::Parse(*line)) Handle(guest, *message);
        });
        Commit();
    }
    std::lock_guard lock(mutex);
    std::string left = ":" + guest.who.Hostmask() + " QUIT :gone";
    std::set<Guest*> told;
    // `told` makes sure that somebody who shares several rooms with the guest gets the message
    // once.
    for (const std::string& room : guest.rooms)
        for (Guest& other : guests)
            if (&other != &guest && other.rooms.contains(room) && told.insert(&other).second) other.Say(left);
    // Frees the nick at once, though the object stays in the list until Accept erases it.
    guest.rooms.clear(), guest.who = {};
    guest.connection.Close();
    guest.gone = true;
}

template <class F>
void ChatServer::Server::Guard(F act) {
    try {
        return act();
    } catch (const Refusal& refusal) {
        Log::Warn("LocalService", "chat: {}", refusal.message);
    } catch (const std::exception& error) {
        Log::Warn("LocalService", "chat: {}", error.what());
    }
    state.store.Discard();
}

void ChatServer::Server::Commit() {
    try {
        state.store.Commit();
    } catch (const std::exception& error) {
        // The last messages were delivered already, but will be missing in the history.
        Log::Warn("LocalService", "chat: {}", error.what());
    }
}

// QUIT and PING also work before the login. A PONG needs no branch, because Serve has noted the
// time of the line already.
void ChatServer::Server::Handle(Guest& guest, const IrcMessage& message) {
    const std::string& command = message.Command;
    if (command == "QUIT") return guest.connection.Close();
    if (command == "PING") return guest.Say(":chat PONG chat :" + message.At(0));
    if (!guest.IsIn()) return Introduce(guest, message);
    if (command == "NICK") Rename(guest, message.At(0));
    if (command == "JOIN") Join(guest, message.At(0));
    if (command == "PART") Leave(guest, message.At(0));
    if (command == "PRIVMSG" && message.Parameters.size() == 2) Speak(guest, message.At(0), message.At(1));
    if (command != "ISON") return;
    const std::string& nick = message.At(0);
    bool isThere = Reach(nick) || !BotWithNick(nick).empty();
    guest.Say(fmt::format(":chat 303 {} :{}", guest.who.Nick, isThere ? nick : ""));
}

// PASS must come before the later one of NICK and USER, because that one calls LetIn. `wanted` is
// kept if the nick was taken, so another NICK is enough to try again.
void ChatServer::Server::Introduce(Guest& guest, const IrcMessage& message) {
    if (message.Command == "PASS") guest.password = message.At(0);
    if (message.Command == "NICK") guest.wanted.Nick = message.At(0);
    if (message.Command == "USER") guest.wanted.User = message.At(0);
    if (guest.wanted.Nick.empty() || guest.wanted.User.empty()) return;
    LetIn(guest);
}

bool ChatServer::Server::MayStay(const Guest& guest) const {
    return !guest.IsIn() || state.MayAct(guest.right.mark, guest.right.number);
}

// A player's nick is the player's name, with a number on another device.
static bool IsOwnNick(const IrcUser& user, const std::string& nick) {
    bool isOwn = nick == IrcUser::Of(user.UserName()).Nick;
    for (int device = 0; device < IrcUser::MostDevices && !isOwn; ++device) isOwn = nick == user.AliasNick(device);
    return isOwn;
}

// User names with "-" are refused, because their nick would look like another player's.
void ChatServer::Server::LetIn(Guest& guest) {
    auto given = passwords.find(guest.password);
    const ChatRight right = given == passwords.end() ? ChatRight() : given->second;
    IrcUser known;
    if (state.MayAct(right.mark, right.number)) known = IrcUser::Parse(ChatName(state, right.number));
    const bool isWhole = known.User == IrcUser::Of(known.UserName()).User;
    if (known.User.empty() || !isWhole || guest.wanted.User != known.User || !IsOwnNick(known, guest.wanted.Nick)) {
        guest.Say("ERROR :Closing Link: wrong name or password");
        return guest.connection.Close();
    }
    if (WithNick(guest.wanted.Nick))
        return guest.Say(":chat 433 * " + guest.wanted.Nick + " :Nickname is already in use");
    auto isHis = [&](const Guest& other) { return other.IsIn() && other.right.number == right.number; };
    // The new guest isn't counted, because its `who` is still empty. If the player has four
    // connections already, the oldest is closed, so a game can return even if its old connections
    // are dead but not yet noticed.
    if (std::ranges::count_if(guests, isHis) >= MostOfOnePlayer)
        std::ranges::find_if(guests, isHis)->connection.Close();
    if (std::ranges::count_if(guests, &Guest::IsIn) >= MostGuests) MakeRoom();
    guest.right = right;
    if (!seenAt) seenAt = state.now();
    guest.who = {guest.wanted.Nick, known.User, known.Hostname};
    guest.Say(fmt::format(":chat 001 {} :Welcome", guest.who.Nick));
    guest.Say(fmt::format(":chat 005 {} CHANTYPES=# PREFIX=(ov)@+ :are supported", guest.who.Nick));
    guest.Say(fmt::format(":chat 422 {} :No message today", guest.who.Nick));
}

// Closes the oldest connection of the player who has the most. New accounts count as one player, because a cheat can
// create any number of them.
void ChatServer::Server::MakeRoom() {
    // LetIn calls this only when guests are in, so the map isn't empty. Each list keeps the order
    // of arrival, so front() is the oldest. The empty key sorts first and wins a tie: if new
    // accounts have 4 connections together and one player has 4, a new account's is closed.
    std::map<std::string, std::vector<Guest*>> ofEach;
    for (Guest& guest : guests)
        if (guest.IsIn()) ofEach[IsNew(state, guest.right.number) ? "" : guest.right.number].push_back(&guest);
    std::ranges::max_element(ofEach, {}, [](auto& one) { return one.second.size(); })
        ->second.front()
        ->connection.Close();
}

void ChatServer::Server::Rename(Guest& guest, const std::string& nick) {
    IrcUser renamed{nick, guest.who.User, guest.who.Hostname};
    if (!IsOwnNick(guest.who, nick)) return guest.Say(fmt::format(":chat 432 {} {} :Not yours", guest.who.Nick, nick));
    if (WithNick(nick))
        return guest.Say(fmt::format(":chat 433 {} {} :Nickname is already in use", guest.who.Nick, nick));
    // The line must carry the old name, by which the others know the guest, so `who` changes last.
    std::string line = fmt::format(":{} NICK :{}", guest.who.Hostmask(), nick);
    guest.Say(line);
    for (const std::string& room : guest.rooms) Tell(room, line, &guest);
    guest.who = renamed;
}

void ChatServer::Server::Join(Guest& guest, const std::string& room) {
    if (!MayEnter(state, guest.right.number, room) || guest.rooms.size() >= MostRooms)
        return guest.Say(fmt::format(":chat 473 {} {} :Members only", guest.who.Nick, room));
    TellNewTalk(room);  // before the player enters, who gets these messages with the room's history
    if (!guest.rooms.insert(room).second) return;
    // The guest is in the room by now and gets this line too, which tells an IRC client that it
    // has entered.
    Tell(room, fmt::format(":{} JOIN {}", guest.who.Hostmask(), room), nullptr);
    std::string names = guest.who.Nick;
    for (Guest& other : guests)
        if (&other != &guest && other.rooms.contains(room)) names += " " + other.who.Nick;
    // Blanks divide the names in this list, so a bot's display name stays whole only because
    // ChatName put no-break spaces in it.
    for (const std::string& bot : BotsThere(state, room)) names += " " + IrcUser::Parse(ChatName(state, bot)).Nick;
    guest.Say(fmt::format(":chat 353 {} = {} :{}", guest.who.Nick, room, names));
    guest.Say(fmt::format(":chat 366 {} {} :End of names", guest.who.Nick, room));
}
void ChatServer::Server::Leave(Guest& guest, const std::string& room) {
    if (!guest.rooms.contains(room)) return;
    // Comes before the room is erased, so that the guest gets the line too.
    Tell(room, fmt::format(":{} PART {}", guest.who.Hostmask(), room), nullptr);
    guest.rooms.erase(room);
}

void ChatServer::Server::LeaveForeignRooms(Guest& guest) {
    // Goes through a copy, because Leave erases from guest.rooms, which would break a loop over
    // the set itself.
    for (const std::string& room : std::set(guest.rooms))
        if (!MayEnter(state, guest.right.number, room)) Leave(guest, room);
}

// Only lines in rooms are kept for the history, and only messages to rooms and bots can get an
// answer. A text that begins with the Silent mark is passed on to a room or player, but neither
// kept nor answered.
void ChatServer::Server::Speak(Guest& guest, const std::string& to, const std::string& text) {
    if (to == "history") return TellHistory(guest, text);
    std::string line = fmt::format(":{} PRIVMSG {} :{}", guest.who.Hostmask(), to, text), bot;
    if (to.starts_with('#')) {
        if (!guest.rooms.contains(to))
            return guest.Say(fmt::format(":chat 404 {} {} :You aren't there", guest.who.Nick, to));
        Tell(to, line, &guest);
        if (text.starts_with(ChatMarks::Silent)) return;
        KeepLine(state, to, {guest.right.number, state.now(), text});
    } else if (Guest* other = Reach(to)) {
        return other->Say(line);
    } else if ((bot = BotWithNick(to)).empty()) {
        return guest.Say(fmt::format(":chat 401 {} {} :Nobody of that name", guest.who.Nick, to));
    }
    if (text.starts_with(ChatMarks::Silent)) return;
    // `bot` is still empty if the message went to a room. The answer then goes to that room,
    // otherwise to the guest's nick, and waits in `answers` until Deliver finds it due.
    ChatLine answer = AnswerTo(state, bot.empty() ? to : bot, PlainText(text), guest.answers);
    if (answer.text.empty()) return;
    ++guest.answers;
    answers.push_back({answer, bot.empty() ? to : guest.who.Nick});
}

// A request such as "scrollback #7 20 since 1000" gets the last 20 lines of room #7 whose time is
// at least 1000. The count is held between 1 and 100. A room that the guest hasn't entered gets no
// reply at all.
void ChatServer::Server::TellHistory(Guest& guest, const std::string& request) {
    std::vector<std::string> words = Split(request, ' ');
    if (words.size() < 3 || words[0] != "scrollback" || !guest.rooms.contains(words[1])) return;
    const std::string& room = words[1];
    auto tell = [&](const std::string& text) {
        guest.Say(fmt::format(":history!history@chat PRIVMSG {} :{}", guest.who.Nick, text));
    };
    TellNewTalk(room);
    std::int64_t since = words.size() == 5 && words[3] == "since" ? ParseLong(words[4]) : 0;
    tell("BEGINHIST");
    for (const ChatLine& line : LastLines(state, room, std::size_t(std::clamp(ParseInt(words[2]), 1, 100)), since))
        tell(engine::Join({room, ChatName(state, line.from), std::to_string(line.time), line.text}, "::!!::"));
    tell("ENDHIST");
}

void ChatServer::Server::Tell(const std::string& room, const std::string& line, const Guest* except) {
    for (Guest& guest : guests)
        if (&guest != except && guest.rooms.contains(room)) guest.Say(line);
}
Guest* ChatServer::Server::WithNick(const std::string& nick) {
    auto found = std::ranges::find_if(
        guests, [&](const Guest& guest) { return engine::EqualsIgnoreCase(guest.who.Nick, nick); });
    // Guests have an empty nick before their login, so without this test an empty `nick` would
    // find one of them.
    return nick.empty() || found == guests.end() ? nullptr : &*found;
}
// A player may also be found under a nick with a number, for example after a new connection.
Guest* ChatServer::Server::Reach(const std::string& nick) {
    if (Guest* guest = WithNick(nick)) return guest;
    std::string userName = IrcUser{nick, "", ""}.UserName();
    auto found = std::ranges::find_if(
        guests, [&](const Guest& guest) { return guest.IsIn() && guest.who.UserName() == userName; });
    return userName.empty() || found == guests.end() ? nullptr : &*found;
}
// Gives an empty text for an account that isn't a bot, so ISON doesn't report an absent player as
// present.
std::string ChatServer::Server::BotWithNick(const std::string& nick) const {
    std::string number = state.FindAccount("username", IrcUser{nick, "", ""}.UserName());
    return !number.empty() && state.IsBot(number) ? number : "";
}

// Only sends, so a caller must keep the line itself if the history needs it, as Deliver does. A
// message to a player who isn't connected is lost.
void ChatServer::Server::SayAs(const std::string& number, const std::string& to, const std::string& text) {
    std::string line = fmt::format(":{} PRIVMSG {} :{}", ChatName(state, number), to, text);
    if (to.starts_with('#')) Tell(to, line, nullptr);
    else if (Guest* guest = Reach(to)) guest->Say(line);
}

// NewTalk returns each message only once, so everybody in the room must get it now.
void ChatServer::Server::TellNewTalk(const std::string& room) {
    for (const ChatLine& line : NewTalk(state, room)) SayAs(line.from, room, line.text);
}

// A guest without a login is closed after 5 seconds, whatever it sends. A guest who is in gets a
// ping after more than Silence seconds without a line, and is closed if more than half of Silence
// passes again. Any line that Serve accepts counts as an answer, since it moves `heard` past
// `asked`.
void ChatServer::Server::AskWhoIsSilent() {
    const double now = engine::Time::Wall();
    for (Guest& guest : guests) {
        const bool isAsked = guest.asked > guest.heard;
        if (!guest.IsIn() ? now - guest.came > Patience : isAsked && now - guest.asked > Silence / 2)
            guest.connection.Close();
        else if (!isAsked && now - guest.heard > Silence) guest.asked = now, guest.Say("PING :there");
    }
}

// If the clock leaps, the machine has slept, or its date was changed. Each game then corrects its clock.
void ChatServer::Server::WakeAfterLeap() {
    constexpr std::int64_t Leap = 60;
    // The new time is stored in either case, so one leap rings once. From 1000 to 1059 nothing
    // happens; from 1000 to 1060, or back to 940, everybody who is in gets a notice.
    std::int64_t before = std::exchange(seenAt, state.now());
    if (!before || std::abs(seenAt - before) < Leap) return;
    for (Guest& guest : guests)
        if (guest.IsIn()) Ring(guest);
}

// If a player is connected with several devices, only one of them gets the notice.
void ChatServer::Server::RingWhoHasMail() {
    // Reach finds the guest with the plain nick, or else the player's oldest connection, so the
    // comparison holds for one guest per player.
    for (Guest& guest : guests)
        if (guest.IsIn() && Reach(IrcUser::Of(guest.who.UserName()).Nick) == &guest &&
            HasMail(state, guest.right.number))
            Ring(guest);
}

void ChatServer::Server::Ring(Guest& guest) {
    const std::string notice = ChatMarks::Silent + ChatMarks::News + ChatMarks::Field;
    guest.Say(fmt::format(":{} PRIVMSG {} :{}{}{}0", guest.who.Hostmask(), guest.who.Nick, notice, guest.who.UserName(),
                          ChatMarks::Field));
}

// One round of the postman, inside Guard. Closing a connection here only ends its ReadLine; the
// guest's own thread then tells the rooms and cleans up.
void ChatServer::Server::Deliver() {
    Moment now(state, state.now());
    WakeAfterLeap();
    AskWhoIsSilent();
    // Serve tests this only when a line comes, so guests who just listen need the test here.
    for (Guest& guest : guests)
        if (!MayStay(guest)) guest.connection.Close();
    // abs() lets the talk go on if the clock is set back: from 1000 to 400 the plain difference
    // would be -600, and bots would be silent for ten minutes.
    if (std::abs(state.now() - talkedAt) >= 5 && !guests.empty()) {
        talkedAt = state.now();
        // Comes before the rooms are gathered, so that a player who left an alliance hears no more
        // of its talk.
        for (Guest& guest : guests) LeaveForeignRooms(guest);
        std::set<std::string> rooms;
        for (const Guest& guest : guests) rooms.insert(guest.rooms.begin(), guest.rooms.end());
        for (const std::string& room : rooms) TellNewTalk(room);
        RingWhoHasMail();
    }
    for (const Answer& answer : answers) {
        if (answer.line.time > state.now()) continue;
        SayAs(answer.line.from, answer.to, answer.line.text);
        if (answer.to.starts_with('#')) KeepLine(state, answer.to, answer.line);
    }
    // Must match the test in the loop above, or an answer would be lost or told twice.
    std::erase_if(answers, [&](const Answer& answer) { return answer.line.time <= state.now(); });
    Commit();
}

}  // namespace localservice
