// Looks for the rows of two to four buttons that win most when they are pressed blindly, one after the other.
//   row_lab [--difficulty 0..100] [--level n]: of the account, [--behaviour n]: of the opponent, an eAiBalanceInfo,
//           [--robot tavro] [--opponent zada]: with the moves of these, [--fights n]: of the last step,
//           [--jobs n] [--show n] [--part n]: only every nth row, for a first look
//   row_lab table [...]: who wins at four difficulties: random buttons, varied players, and the best row, unless
//           --show is 0
// No row should win more than a varied player, who is shown below them.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <set>
#include <string>
#include <vector>

#include "characters/CharacterDetails.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/match/FightHands.h"

namespace {

struct Options {
    int difficulty = 90, fights = 400, jobs = 3, level = 10, behaviour = 1, show = 12, part = 1;
    std::string robot, opponent;
};

struct Button {
    const char* name;
    FightControls controls;
};
using enum ANALOG_STATE;
const Button buttons[] = {{"J", {.light = true}},
                          {"left+J", {.stick = LEFT, .light = true}},
                          {"right+J", {.stick = RIGHT, .light = true}},
                          {"up+J", {.stick = UP, .light = true}},
                          {"down+J", {.stick = DOWN, .light = true}},
                          {"K", {.heavy = true}},
                          {"left+K", {.stick = LEFT, .heavy = true}},
                          {"right+K", {.stick = RIGHT, .heavy = true}},
                          {"up+K", {.stick = UP, .heavy = true}},
                          {"down+K", {.stick = DOWN, .heavy = true}},
                          {"L", {.block = true}},
                          {"Space", {.special = true}}};

struct Trial {
    std::vector<int> row;  // none: a varied player
    int frames = 9;
    float skill = 0.5f;  // below 0: presses at random
    double wins = 0;     // share
};

std::string NameOf(const Trial& trial) {
    std::string name;
    for (int button : trial.row) name += fmt::format("{}{}", name.empty() ? "" : ", ", buttons[button].name);
    return fmt::format("{} every {} frames", name, trial.frames);
}

bool PlayerWins(const Options& o, const Trial& trial, unsigned seed) {
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = o.difficulty, setup.playerLevel = o.level, setup.aiSeed = seed * 2;
    std::vector<FightControls> row;
    for (int button : trial.row) row.push_back(buttons[button].controls);
    auto opponent = HeadlessFight::RobotLike(o.opponent);
    opponent->m_aiType = o.behaviour;
    HeadlessFight fight({HeadlessFight::RobotLike(o.robot)}, {opponent}, setup,
                        !row.empty()      ? FightHands::Row(seed, row, trial.frames)
                        : trial.skill < 0 ? FightHands::Random(seed)
                                          : FightHands::Human(seed, trial.skill));
    return fight.Run(600) && fight.PlayerWon();
}

void Try(const Options& o, std::vector<Trial>& trials, int fights, unsigned seed) {
    std::vector<int> pipes;
    for (int job = 0; job < o.jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            for (std::size_t i = std::size_t(job); i < trials.size(); i += std::size_t(o.jobs)) {
                int wins = 0;
                for (int n = 0; n < fights; ++n) wins += PlayerWins(o, trials[i], seed + unsigned(n));
                if (write(ends[1], &wins, sizeof(wins)) != sizeof(wins)) _exit(1);
            }
            _exit(0);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    for (std::size_t i = 0; i < trials.size(); ++i) {
        int wins = 0;
        if (read(pipes[i % pipes.size()], &wins, sizeof(wins)) != sizeof(wins)) std::abort();
        trials[i].wins = double(wins) / fights;
    }
    for (int from : pipes) close(from);
    while (wait(nullptr) > 0) {
    }
    std::ranges::stable_sort(trials, std::greater(), &Trial::wins);
}

// Each once, wherever it begins, and no row that only says a shorter one again.
std::vector<Trial> AllRows(std::size_t part) {
    std::vector<Trial> trials;
    std::set<std::vector<int>> known;
    int count = int(std::size(buttons));
    for (int length = 2, rows = count * count; length <= 4; ++length, rows *= count)
        for (int number = 0; number < rows; ++number) {
            std::vector<int> row;
            for (int i = 0, left = number; i < length; ++i, left /= count) row.push_back(left % count);
            auto least = row;
            int same = 0;
            for (int i = 0; i < length; ++i) {
                std::ranges::rotate(row, row.begin() + 1);
                least = std::min(least, row);
            }
            for (auto turned = least; same == 0 || turned != least; ++same)
                std::ranges::rotate(turned, turned.begin() + 1);
            if (same == length && known.insert(least).second && known.size() % part == 0) trials.push_back({least});
        }
    return trials;
}

std::vector<Trial> BestRows(const Options& o) {
    auto trials = AllRows(std::size_t(o.part));
    Try(o, trials, 6, 1000);
    trials.resize(std::size_t(200 / o.part));
    std::vector<Trial> paced;  // slowly, too: a blow after the other has ended
    for (const Trial& trial : trials)
        for (int frames : {6, 9, 14, 22, 32}) paced.push_back({trial.row, frames});
    Try(o, paced, 16, 5000);
    paced.resize(60);
    Try(o, paced, 100, 9000);
    paced.resize(std::size_t(o.show));
    Try(o, paced, o.fights, 20000);  // other fights than those that have chosen them
    return paced;
}

// Random buttons first, where they are asked for.
std::vector<Trial> Players(const Options& o, std::initializer_list<float> skills) {
    std::vector<Trial> players;
    for (float skill : skills) players.push_back({.skill = skill});
    Try(o, players, o.fights, 20000);
    std::ranges::sort(players, {}, &Trial::skill);
    return players;
}

void PrintTable(Options o) {
    fmt::print("wins in {} fights   random   skill 0.1   skill 0.5   skill 0.9   best row\n", o.fights);
    for (int difficulty : {25, 50, 75, 90}) {
        o.difficulty = difficulty;
        fmt::print("difficulty {:3}     ", difficulty);
        for (const Trial& player : Players(o, {-1, 0.1f, 0.5f, 0.9f})) fmt::print("{:6.1f} %    ", player.wins * 100);
        std::fflush(stdout);
        if (o.show > 0) {
            Trial best = BestRows(o).front();
            fmt::print("{:.1f} %: {}", best.wins * 100, NameOf(best));
        }
        fmt::print("\n");
    }
}

}  // namespace

int main(int argc, char** argv) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options o;
    bool isTable = argc > 1 && argv[1] == std::string_view("table");
    for (int i = 1 + isTable; i + 1 < argc; i += 2) {
        std::string name = argv[i];
        if (name == "--robot") o.robot = argv[i + 1];
        if (name == "--opponent") o.opponent = argv[i + 1];
        int value = ParseInt(argv[i + 1]);
        for (auto [option, number] : {std::pair{"--difficulty", &o.difficulty},
                                      {"--fights", &o.fights},
                                      {"--jobs", &o.jobs},
                                      {"--level", &o.level},
                                      {"--behaviour", &o.behaviour},
                                      {"--show", &o.show},
                                      {"--part", &o.part}})
            if (name == option) *number = value;
    }
    if (isTable) return PrintTable(o), 0;
    for (const Trial& trial : BestRows(o)) fmt::print("{:5.1f}%  {}\n", trial.wins * 100, NameOf(trial));
    for (const Trial& player : Players(o, {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}))
        fmt::print("{:5.1f}%  varied, skill {}\n", player.wins * 100, player.skill);
}
