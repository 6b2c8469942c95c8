#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

// The game's online services, run on this machine: accounts, saved data, scores, live events, opponents. It speaks the
// same protocol over real HTTP, to this machine only, and keeps its state in one file. Its address holds a key that is
// new at each start, so that only the program that started it can ask: no other user of the machine, and no web page.
class LocalService {
public:
    struct Options {
        std::string file;  // empty: nothing is kept
        int port = 0;      // 0: any free one
        std::string appId = "10001", secretKey = "0123456789abcdef0123456789abcdef";
        std::string gameId, gameName;
        bool isShared = false;  // several players' games ask it: each proves whose it is, and speaks only for him
        // A folder of changed content, which the game fetches at its next start: balancing files by their names,
        // variables.json, prices.json; events.json replaces the calendar of live events. Its news.json and inbox.json
        // are for all players.
        std::string offered;
        std::function<std::int64_t()> clock;  // seconds since 1970; none: the machine's
    };
    explicit LocalService(Options options);  // throws when it can't listen
    ~LocalService();
    LocalService(const LocalService&) = delete;

    const std::string& Address() const { return address_; }  // "http://127.0.0.1:4711/KEY"; never to be logged or kept
    std::string
    TakeDamaged();  // where its damaged file is kept, for who tells the player; empty: it was whole, or told
    std::string BackendUrl() const { return address_ + "/v1/app"; }

    // The one that the program itself uses, in the player's folder; started by the first call, ended with the program.
    static LocalService& Shared(const Options& options);

private:
    struct Server;
    std::unique_ptr<Server> server_;
    std::string address_;
};
