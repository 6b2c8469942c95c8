#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

namespace localservice {

// A small IRC server for this machine. Players can enter their alliance's rooms, and one for their own devices.
class ChatServer {
public:
    // `mutex` guards the state, which all requests share. Throws if the server can't listen.
    ChatServer(State& state, std::mutex& mutex);
    ~ChatServer();

    // Seconds after which a silent client gets a ping. It has half as long to answer.
    static inline std::atomic<double> Silence = 60;

    // What a player needs to enter the chat: the server's address, a name, a password and the player's rooms.
    Json Invite(const std::string& number, const std::vector<std::string>& ids);

private:
    struct Server;
    std::unique_ptr<Server> server_;
};

}  // namespace localservice
