#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/chat/IrcMessage.h"

namespace engine {
class TcpLines;
}

struct IrcChannel {
    std::string Name;
    std::vector<IrcUser> Users;

    void Add(const IrcUser& user);
    void Remove(const std::string& nick);
};

// A connection to a chat server (IRC): plain text lines over TCP.
class IrcClient : public engine::Tracked {
public:
    static constexpr std::size_t LongestText =
        300;  // in bytes, because servers cut lines at 512 and the sender, the room and the marks need room, too

    // `serverAddress` is "host" or "host:port", with the usual port 6667. Throws if the address can't be read.
    IrcClient(const std::string& serverAddress, IrcUser user, std::string password);
    ~IrcClient();

    void ConnectAsync();  // also reconnects after the connection broke
    void Quit(const std::string& reason);
    bool IsConnected() const { return registered_; }
    bool IsConnecting() const { return lines_ && !registered_; }

    void JoinChannel(const std::string& channel);
    void Nick(const std::string& newNick);
    // `arrived` is called once the server has handled the text, but never if the connection breaks before.
    void SendMessage(const std::string& text, const std::string& to, Callback<bool /*somebody is there*/> arrived = {});
    void ISON(const std::string& nick, Callback<bool /*is there*/> answer);
    void Update();           // call it every second or more often: it notices when a silent connection is dead
    void CheckConnection();  // makes the next `Update` send a ping

    const IrcUser& User() const { return user_; }
    IrcChannel* Channel(const std::string& name);  // ignores upper and lower case

    Event<> ConnectionComplete, NickInUse;
    Event<const std::string& /*why*/> NetworkError;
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
    std::vector<Question> questions_;  // only the first one has been sent to the server
};
