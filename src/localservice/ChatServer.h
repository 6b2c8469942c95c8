#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "localservice/ServiceRoutes.h"

namespace localservice {

// The chat beside the service: a small IRC server for this machine. Who comes in has asked the service for it, which
// gave him a name and a password; each goes into rooms of his own alliance only.
class ChatServer {
public:
    // `mutex` guards the state, which all requests share. Throws when it can't listen.
    ChatServer(State& state, std::mutex& mutex);
    ~ChatServer();

    // Seconds after which a silent guest is asked whether he is still there; he has half as long for his answer. Nobody
    // tells when a line is cut.
    static inline std::atomic<double> Silence = 60;

    Json Invite(const std::string& number, const std::vector<std::string>& ids);  // the answer to who wants to come

private:
    struct Server;
    std::unique_ptr<Server> server_;
};

}  // namespace localservice
