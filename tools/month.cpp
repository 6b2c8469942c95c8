// Lets three kinds of players play for weeks, on the game's own classes, and prints how it goes with them:
//   month [--days 30] [--who casual|returning|keen] [--seed 1] [--news]: tells each new thing when it comes
//         [--order SSETVSEETV]: what he plays in turn: story, live events, tour, versus, alliance
//         [--idle]: he never strengthens a robot
//   month measure [fights]: plays real fights, and writes their results for the simulated ones to tools/month/odds.txt
// A row tells of some days. Of their last one: level, rating of the best robot, cash and gold in the purse, season. Of
// all fights: won; met: opponent, kinds of fight and match, and arena had all come before; same: and all of them
// together. A day: new robots, ranks, cash won and spent, gold won, wishes that the store could not fill. And `empty`:
// days without anything new to own or to reach; `wait`: the longest one for it, in minutes of play.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "month/Player.h"

static const Habits Kinds[]{{"casual", 0.35f, {{19, 15}}},
                            {"returning", 0.6f, {{12, 15}, {19, 15}}, 11, 17},
                            {"keen", 0.6f, {{8, 20}, {13, 20}, {20, 20}}}};

// In a folder and a process of his own.
static bool Live(const Habits& habits, const Player::Options& options) {
    std::string folder = (std::filesystem::temp_directory_path() / "month-XXXXXX").string();
    if (!mkdtemp(folder.data())) return false;
    for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) setenv(name, folder.c_str(), 1);
    for (const char* bus : {"DBUS_SESSION_BUS_ADDRESS", "DBUS_SYSTEM_BUS_ADDRESS"})
        setenv(bus, "unix:path=/nowhere", 1);  // he doesn't call the one who works here
    bool isDone = Player(habits, options).Live();
    std::fflush(stdout);
    std::filesystem::remove_all(folder);
    return isDone;
}

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Player::Options options;
    std::string who;
    for (int i = 1; i < count; ++i) {
        std::string name = arguments[i];
        auto value = [&] { return std::string(i + 1 < count ? arguments[++i] : ""); };
        if (name == "measure") return Odds::Measure(ParseInt(value(), 100), 3) ? 0 : 1;
        if (name == "--days") options.days = ParseInt(value());
        if (name == "--who") who = value();
        if (name == "--seed") options.seed = unsigned(ParseInt(value()));
        if (name == "--order") options.order = value();
        if (name == "--idle") options.upgrades = false;
        if (name == "--news") options.tells = true;
    }
    bool isDone = true;
    auto end = [&isDone] {
        int status = 0;
        bool isThere = wait(&status) > 0;
        isDone = isDone && (!isThere || status == 0);
        return isThere;
    };
    int running = 0;
    for (const Habits& habits : Kinds) {
        if (!who.empty() && who != habits.name) continue;
        if (running == 2) end(), --running;  // others work here too
        if (fork() == 0) _exit(Live(habits, options) ? 0 : 1);
        ++running;
    }
    while (end()) {
    }
    return isDone ? 0 : 1;
}
