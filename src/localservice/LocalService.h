#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// The game's online services, running on this machine. The address contains a key, so that only programs that were told
// the address can use them, but no web pages and no other users of the machine.
class LocalService {
public:
    struct Options {
        std::string file;  // empty: nothing is saved
        int port = 0;      // 0: any free port
        std::string appId = "10001", secretKey = "0123456789abcdef0123456789abcdef";
        std::string gameId, gameName;
        // True if the games of several players use the service. Each game then has a key, and can only act for its own
        // player.
        bool isShared = false;
        // A folder with changed content for the games: balancing files, variables.json, prices.json, events.json
        // (replaces the calendar of live events), and news.json and inbox.json for all players.
        std::string offered;
        std::function<std::int64_t()> clock;  // seconds since 1970; null: the machine's clock
    };
    explicit LocalService(Options options);  // throws if it can't listen
    ~LocalService();
    LocalService(const LocalService&) = delete;

    // Contains the service's key ("http://127.0.0.1:4711/KEY"), so it must not be logged or saved.
    const std::string& Address() const { return address_; }
    // Where a damaged file was moved to; empty if the file was fine, or if this was returned before.
    std::string TakeDamaged();
    std::string BackendUrl() const { return address_ + "/v1/app"; }

    // The first call starts the service. It ends with the program or when the game starts over.
    static LocalService& Shared(const Options& options);

private:
    struct Server;
    std::unique_ptr<Server> server_;
    std::string address_;
};
