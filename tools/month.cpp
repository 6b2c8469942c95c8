// Lets four kinds of simulated players play for weeks, with the game's own classes, and prints their progress:
//   month [--days 30] [--who casual|weekend|returning|keen] [--seed 1]
//         [--news]: prints each new thing that a player gets or reaches
//         [--order SSETVSETAV]: order of the modes: story, live events, tour, versus, alliance
//         [--idle]: the players never upgrade robots
//         [--wasteful]: they spend everything on random things
//         [--films]: they watch every sponsor's film
//         [--keep FOLDER 30,120]: keeps the player's data after these days, so that other tools can go on from there:
//         XDG_DATA_HOME=FOLDER/casual030 build/walk ...
//         [--curious 500]: they press this many random buttons after each session
//   month beginners [20]: lets this many new players start the game and play until they have had enough. Then
//         prints the fights of the first season that they lost most often.
//         [--fights 45]: each beginner plays this many fights instead; [--seed 1]: seed of the first beginner
//   both [--file FOLDER]: keeps the game's analytics there, in one file for each player
//   month measure [fights]: plays real fights, and writes the results for simulated ones to tools/month/odds.txt
// Each row of the table covers some days. From the last day: account level, ratings of the best robot and of the best
// three, money, and season. From all fights: `won`; `met`: opponent, kind of fight, kind of match and arena were all
// known before; `same`: also their combination. Per day: new robots, ranks, cash gained and spent, gold gained, and
// things that the player wanted but couldn't buy. `empty`: days without anything new; `wait`: the longest wait
// for something new, in minutes of play; `row`: most defeats in a row in one mode; `stuck`: minutes per day left when
// there was no fight to play; `quiet`: most days in a row without a new robot, event, episode, map, arena, outfit or
// badge.
// It fails when a player could not play, or found no fight of some mode in three days or more.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "CommandLine.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "month/Beginner.h"
#include "month/Player.h"

static const Habits Kinds[]{{"casual", 0.45f, {{19, 20}}},
                            {"weekend", 0.5f, {{11, 60}, {20, 60}}, 0, 0, true},
                            {"returning", 0.5f, {{12, 15}, {19, 15}}, 11, 24},
                            {"keen", 0.6f, {{8, 40}, {13, 40}, {20, 40}}}};

// Adds the game's analytics to the player's file in `folder`.
static void KeepAnalytics(const std::string& folder, const std::string& name) {
    if (folder.empty()) return;
    std::string file = folder + "/" + name + ".txt";
    static const bool isFirst = Files::MakeFolder(folder) && (Files::Remove(file), true);
    for (const char* part : {"/analytics.old.txt", "/analytics.txt"}) {
        std::string path = Files::DataFolder() + part;
        if (isFirst) (void)Files::Append(file, Files::Read(path).Or({}));
        Files::Remove(path);
    }
}

template <class F>
static void Live(F life) {
    if (fork() != 0) return;
    std::string folder = (std::filesystem::temp_directory_path() / "month-XXXXXX").string();
    if (!mkdtemp(folder.data())) _exit(1);
    for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) setenv(name, folder.c_str(), 1);
    for (const char* bus : {"DBUS_SESSION_BUS_ADDRESS", "DBUS_SYSTEM_BUS_ADDRESS"})
        setenv(bus, "unix:path=/nowhere", 1);  // keeps the simulated player's reminders off this machine's desktop
    bool isDone = life();
    std::fflush(stdout);
    std::error_code none;  // ignored, because the game's own threads may still write to the folder
    std::filesystem::remove_all(folder, none);
    _exit(isDone ? 0 : 1);
}

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Player::Options options;
    std::string who, folder, what;
    int beginners = 0, fights = 0, number = 0;
    bool isIdle = false;
    CommandLine line(count, arguments);
    line("--days", options.days), line("--who", who), line("--seed", options.seed), line("--order", options.order);
    line("--idle", isIdle), line("--films", options.films), line("--wasteful", options.wasteful);
    line("--news", options.tells), line("--curious", options.presses);
    line("--file", folder), line("--fights", fights);
    if (line("--keep", options.keep)) line("DAYS", options.keptDays);
    line("beginners|measure", what), line("NUMBER", number);
    line.End();
    options.upgrades = !isIdle;
    for (std::string* path : {&folder, &options.keep})
        if (!path->empty()) *path = std::filesystem::absolute(*path).string();
    if (what == "measure") return Odds::Measure(number ? number : 100, 3) ? 0 : 1;
    if (what == "beginners") beginners = number ? number : 20;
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
        if (running == 2) end(), --running;  // runs two processes at once, to leave room for other programs
        Live(life), ++running;
    };
    for (unsigned seed = options.seed; seed < options.seed + unsigned(beginners); ++seed)
        begin([&] {
            bool isDone = Beginner(seed, fights, results).Live();
            KeepAnalytics(folder, fmt::format("beginner{:02}", seed));
            return isDone;
        });
    if (!beginners) Diary::PrintHead();
    for (const Habits& habits : Kinds)
        if (!beginners && (who.empty() || who == habits.name))
            begin([&] {
                options.onSitting = [&] { KeepAnalytics(folder, habits.name); };
                return Player(habits, options).Live();
            });
    while (end()) {
    }
    if (beginners) Beginner::PrintMostLost(results), Files::Remove(results);
    return isDone ? 0 : 1;
}
