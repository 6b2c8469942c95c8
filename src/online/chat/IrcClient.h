#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/chat/IrcMessage.h"

namespace engine {
class TcpLines;
}

// A room that the client is in, and the users in it.
struct IrcChannel {
    std::string Name;
    std::vector<IrcUser> Users;

    void Add(const IrcUser& user);
    void Remove(const std::string& nick);
};

// A connection to a chat server (IRC): plain text lines over TCP. Everything happens on the main thread. The client
// ignores topics, modes, ranks, invitations and bans of rooms, because the game's own service knows what a member may
// do. A user's nick tells which player he is.
class IrcClient : public engine::Tracked {
public:
    static constexpr std::size_t LongestText =
        300;  // bytes: servers cut lines at 512, and the sender, the room and the marks need room, too

    // `serverAddress` is "host" or "host:port", with the port 6667 if it names none. Throws if it can't be read.
    IrcClient(const std::string& serverAddress, IrcUser user, std::string password);
    ~IrcClient();  // says goodbye to the server first

    void ConnectAsync();  // Also reconnects after the connection broke. An existing connection stays as it is.
    void Quit(const std::string& reason);
    bool IsConnected() const { return registered_; }  // the server has accepted the login
    bool IsConnecting() const { return lines_ && !registered_; }

    void JoinChannel(const std::string& channel);
    void Nick(const std::string& newNick);
    // Sends a text to a room or a nick. `arrived` is called once the server has handled it: with false if nobody is
    // there, or if the player may not write there. It is never called if the connection breaks before.
    void SendMessage(const std::string& text, const std::string& to, Callback<bool /*somebody is there*/> arrived = {});
    // asks whether the user is online; several questions are sent one after the other
    void ISON(const std::string& nick, Callback<bool /*is there*/> answer);
    void Update();           // call it every second or more often: it notices when a silent connection is dead
    void CheckConnection();  // the connection may be dead: the next Update sends a ping

    const IrcUser& User() const { return user_; }
    IrcChannel* Channel(const std::string& name);  // upper and lower case are the same

    Event<> ConnectionComplete, NickInUse;
    Event<const std::string& /*why*/> NetworkError;  // the connection is lost, or couldn't be made
    Event<const IrcUser& /*from*/, const std::string& /*room or own nick*/, const std::string& /*text*/>
        MessageReceived;
    Event<const IrcChannel&, const IrcUser&> UserJoinedChannel, UserPartedChannel;  // also raised for the client itself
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
    // Real seconds: when the connection began, when the last line came, when `Update` last sent a ping.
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
    std::vector<Question> questions_;  // the first one has been sent to the server
};
