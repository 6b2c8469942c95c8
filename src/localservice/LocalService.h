#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// The game's online services, running on this machine: accounts, saved data, scores, live events, opponents. It speaks
// the same protocol as online services would, over HTTP but only within this machine, and keeps its state in one file.
// Its address contains a key that is new at each start. So only programs that were told the address can use it, but no
// web pages and no other users of the machine.
class LocalService {
public:
    struct Options {
        std::string file;  // empty: nothing is saved
        int port = 0;      // 0: any free port
        std::string appId = "10001", secretKey = "0123456789abcdef0123456789abcdef";
        std::string gameId, gameName;
        // Several players' games use the service: each has a key, and can only act for its own player.
        bool isShared = false;
        // A folder with changed content, which the game fetches at its next start. It can have balancing files under
        // their usual names, variables.json and prices.json. events.json replaces the calendar of live events.
        // news.json and inbox.json are for all players.
        std::string offered;
        std::function<std::int64_t()> clock;  // seconds since 1970; null: the machine's clock
    };
    explicit LocalService(Options options);  // throws if it can't listen
    ~LocalService();
    LocalService(const LocalService&) = delete;

    // The address with the service's key: "http://127.0.0.1:4711/KEY". It must never be logged or saved.
    const std::string& Address() const { return address_; }
    std::string
    // Where a damaged file was moved to, so that the player can be told. Empty if the file was fine, or if this was
    // reported before.
    TakeDamaged();
    std::string BackendUrl() const { return address_ + "/v1/app"; }

    // The service that the program itself uses, with its file in the player's folder. The first call starts it, and it
    // ends with the program or when the game starts over.
    static LocalService& Shared(const Options& options);

private:
    struct Server;
    std::unique_ptr<Server> server_;
    std::string address_;
};
