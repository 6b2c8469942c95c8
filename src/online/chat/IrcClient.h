#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/chat/IrcMessage.h"

namespace engine {
class TcpLines;
}

// A room that the client is in, and who is there.
struct IrcChannel {
    std::string Name;
    std::vector<IrcUser> Users;

    void Add(const IrcUser& user);
    void Remove(const std::string& nick);
};

// A connection to a chat server: plain text lines over TCP. Everything happens on the main thread. It knows no topics,
// modes, ranks, invitations or bans of rooms, and asks nobody who he is: what a member may do stands at the game's own
// service, and each nick tells its player.
class IrcClient : public engine::Tracked {
public:
    static constexpr std::size_t LongestText =
        300;  // bytes: servers cut lines at 512, with the sender, the room and marks

    // "host" or "host:port"; 6667 without one. Throws when it is neither.
    IrcClient(const std::string& serverAddress, IrcUser user, std::string password);
    ~IrcClient();  // takes leave first

    void ConnectAsync();  // also again, after the connection broke; one that stands or is being made goes on
    void Quit(const std::string& reason);
    bool IsConnected() const { return registered_; }  // the server has let the client in
    bool IsConnecting() const { return lines_ && !registered_; }

    void JoinChannel(const std::string& channel);
    void Nick(const std::string& newNick);
    // To a room or a nick. `arrived` is called when the server has it, or says that nobody is there, and never when the
    // connection breaks before.
    void SendMessage(const std::string& text, const std::string& to, Callback<bool /*somebody is there*/> arrived = {});
    void ISON(const std::string& nick, Callback<bool /*is there*/> answer);  // asked one after the other
    void Update();  // each second or so: finds out when a silent connection is dead
    void Doubt();   // it may be: the next step asks

    const IrcUser& User() const { return user_; }
    IrcChannel* Channel(const std::string& name);  // names compare without case

    Event<> ConnectionComplete, NickInUse;
    Event<const std::string& /*why*/> NetworkError;  // the connection is gone
    Event<const IrcUser& /*from*/, const std::string& /*room or own nick*/, const std::string& /*text*/>
        MessageReceived;
    Event<const IrcChannel&, const IrcUser&> UserJoinedChannel, UserPartedChannel;  // also the client itself
    Event<const IrcChannel&> ChannelListReceived;
    Event<const IrcUser&> UserQuit;

private:
    void Send(const std::string& line);
    void OnOpened();
    void OnLine(const std::string& line);
    void OnClosed(const std::string& why);
    void Handle(const IrcMessage& message);
    void OnJoin(const IrcUser& who, const std::string& channel);
    void OnLeft(const std::string& channel, const IrcUser& who);
    void OnNames(const IrcMessage& message);
    void OnNick(const IrcUser& who, const std::string& nick);
    void OnQuit(const IrcUser& who);
    void OnPong(const std::string& token);
    void OnNobody(const std::string& nick);

    std::string host_, password_;
    int port_ = 6667;
    IrcUser user_;
    std::vector<IrcChannel> channels_;
    std::unique_ptr<engine::TcpLines> lines_;
    bool registered_ = false;
    // Real seconds: the first step, the last line, the last question whether the server is there.
    double begun_ = 0, heard_ = 0, asked_ = 0;
    struct Sent {
        std::string token, to;
        Callback<bool> arrived;
        bool isHeard = true;
    };
    std::vector<Sent> sent_;
    int sentCount_ = 0;
    struct Question {
        std::string nick;
        Callback<bool> answer;
    };
    std::vector<Question> questions_;  // the first one is asked
};
