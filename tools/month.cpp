// Lets four kinds of players play for weeks, on the game's own classes, and prints how it goes with them:
//   month [--days 30] [--who casual|weekend|returning|keen] [--seed 1] [--news]: tells each new thing when it comes
//         [--order SSETVSETAV]: what he plays in turn: story, live events, tour, versus, alliance
//         [--idle]: he never strengthens a robot
//         [--wasteful]: he spends all that he has on whatever comes first
//         [--films]: he watches every sponsor's film that he is offered
//         [--curious 500]: after each sitting he presses so many buttons to see what they do
//   month beginners [20]: lets so many open the game for the first time, and play until each has had enough; then the
//         fights of the first season that they lost most
//         [--fights 45]: or until he has played so many, however often he loses; [--seed 1]: of the first of them
//   both [--file FOLDER]: keeps there, by his name, all that the game has written down for its makers
//   month measure [fights]: plays real fights, and writes their results for the simulated ones to tools/month/odds.txt
// A row tells of some days. Of their last one: level, ratings of the best robot and of the best three, purse, season.
// Of all fights: won; met: opponent, kinds of fight and match, and arena had all come before; same: and all of them
// together. A day: new robots, ranks, cash won and spent, gold won, wishes that the store could not fill. And `empty`:
// how many days brought nothing new to own, to meet or to reach; `wait`: the longest wait for it, in minutes of play;
// `row`: the most defeats in a row in one mode; `stuck`: minutes a day that were left when he found no fight.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "month/Beginner.h"
#include "month/Player.h"

static const Habits Kinds[]{{"casual", 0.45f, {{19, 20}}},
                            {"weekend", 0.5f, {{11, 60}, {20, 60}}, 0, 0, true},
                            {"returning", 0.5f, {{12, 15}, {19, 15}}, 11, 24},
                            {"keen", 0.6f, {{8, 40}, {13, 40}, {20, 40}}}};

// What the game has written down for its makers.
static void KeepMakersFile(const std::string& folder, const std::string& name) {
    if (folder.empty()) return;
    std::string file = folder + "/" + name + ".txt";
    static const bool isFirst = Files::MakeFolder(folder) && (Files::Remove(file), true);  // of this player
    for (const char* part : {"/analytics.old.txt", "/analytics.txt"}) {
        std::string path = Files::DataFolder() + part;
        if (isFirst) (void)Files::Append(file, Files::Read(path).Or({}));
        Files::Remove(path);
    }
}

// In a folder and a process of his own.
template <class F>
static void Live(F life) {
    if (fork() != 0) return;
    std::string folder = (std::filesystem::temp_directory_path() / "month-XXXXXX").string();
    if (!mkdtemp(folder.data())) _exit(1);
    for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) setenv(name, folder.c_str(), 1);
    for (const char* bus : {"DBUS_SESSION_BUS_ADDRESS", "DBUS_SYSTEM_BUS_ADDRESS"})
        setenv(bus, "unix:path=/nowhere", 1);  // he doesn't call the one who works here
    bool isDone = life();
    std::fflush(stdout);
    std::error_code none;  // somebody may still write there
    std::filesystem::remove_all(folder, none);
    _exit(isDone ? 0 : 1);
}

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Player::Options options;
    std::string who, folder;
    int beginners = 0, fights = 0;
    for (int i = 1; i < count; ++i) {
        std::string name = arguments[i];
        auto value = [&] { return std::string(i + 1 < count ? arguments[++i] : ""); };
        if (name == "measure") return Odds::Measure(ParseInt(value(), 100), 3) ? 0 : 1;
        if (name == "--days") options.days = ParseInt(value());
        if (name == "--who") who = value();
        if (name == "--seed") options.seed = unsigned(ParseInt(value()));
        if (name == "--order") options.order = value();
        if (name == "--idle") options.upgrades = false;
        if (name == "--films") options.films = true;
        if (name == "--wasteful") options.wasteful = true;
        if (name == "--news") options.tells = true;
        if (name == "--file") folder = std::filesystem::absolute(value()).string();
        if (name == "beginners") beginners = ParseInt(value(), 20);
        if (name == "--fights") fights = ParseInt(value());
        if (name == "--curious") options.presses = ParseInt(value());
    }
    bool isDone = true;
    auto end = [&isDone] {
        int status = 0;
        bool isThere = wait(&status) > 0;
        isDone = isDone && (!isThere || status == 0);
        return isThere;
    };
    std::string results = (std::filesystem::temp_directory_path() / fmt::format("beginners-{}.txt", getpid())).string();
    int running = 0;
    auto begin = [&](auto life) {
        if (running == 2) end(), --running;  // others work here too
        Live(life), ++running;
    };
    for (unsigned seed = options.seed; seed < options.seed + unsigned(beginners); ++seed)
        begin([&] {
            bool isDone = Beginner(seed, fights, results).Live();
            KeepMakersFile(folder, fmt::format("beginner{:02}", seed));
            return isDone;
        });
    if (!beginners) Diary::PrintHead();
    for (const Habits& habits : Kinds)
        if (!beginners && (who.empty() || who == habits.name))
            begin([&] {
                options.onSitting = [&] { KeepMakersFile(folder, habits.name); };
                return Player(habits, options).Live();
            });
    while (end()) {
    }
    if (beginners) Beginner::PrintMostLost(results), Files::Remove(results);
    return isDone ? 0 : 1;
}
