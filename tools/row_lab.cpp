// Looks for the sequences of one to four buttons that win most often when they are pressed in turn without looking.
//   row_lab [--difficulty 0..100] [--level n]: account level, [--behaviour n]: of the opponent, an eAiBalanceInfo,
//           [--robot tavro] [--opponent zada]: with the moves of these robots, [--fights n]: in the last round,
//           [--jobs n] [--show n] [--part n]: only every nth sequence, for a first look
//   row_lab "left+K, Space, L every 32 frames" [...]: how often this sequence wins at four difficulties
//   row_lab table [...]: who wins how often at four difficulties: random buttons, varied players, and the best
//           sequence, unless --show is 0
// No sequence should win more often than a varied player, who is printed below them.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "ButtonRows.h"
#include "CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"

namespace {

struct Options {
    int difficulty = 90, fights = 400, jobs = 3, level = 10, behaviour = 1, show = 12, part = 1;
    std::string robot, opponent;
};

// Frames between two presses. The slow paces let an attack end first, or hold a guard for some time.
constexpr int Quick[] = {9, 22, 6, 14}, Slow[] = {32, 45, 27, 60, 38, 52};

struct Trial {
    ButtonRow row;                       // if it is empty, `skill` decides what is pressed
    std::span<const int> paces = Quick;  // one after the other, for a sequence that has no pace of its own
    float skill = 0.5f;                  // below 0: presses random buttons
    unsigned seed = 1000;                // seed of the first fight
    int fights = 0, won = 0;
    float lead = 0;  // sum of the leads in health; after a few fights, it says more than the victories
    double Wins() const { return double(won) / std::max(fights, 1); }
    double Promise() const { return Wins() + double(lead) / std::max(fights, 1); }
};

void Play(const Options& o, Trial& trial) {
    int number = trial.fights++;
    unsigned seed = trial.seed + unsigned(number);
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = o.difficulty, setup.playerLevel = o.level, setup.aiSeed = seed * 2;
    auto opponent = HeadlessFight::RobotLike(o.opponent);
    opponent->m_aiType = o.behaviour;
    HeadlessFight fight({HeadlessFight::RobotLike(o.robot)}, {opponent}, setup,
                        !trial.row.presses.empty()
                            ? trial.row.Hands(seed, trial.paces[std::size_t(number) % trial.paces.size()])
                        : trial.skill < 0 ? FightHands::Random(seed)
                                          : FightHands::Human(seed, trial.skill));
    trial.won += fight.Run(600) && fight.PlayerWon();
    const AnimationController& player = *Fight::Current().teams.GetActivePlayerControlScript();
    trial.lead += player.FactorHealth() - player.Opponent()->FactorHealth();
}

struct Outcome {
    int won;
    float lead;
};
// Plays this many more fights for each trial, and keeps the best `left` trials.
void Try(const Options& o, std::vector<Trial>& trials, int fights, std::size_t left = ~0u) {
    std::vector<int> pipes;
    for (int job = 0; job < o.jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            for (std::size_t i = std::size_t(job); i < trials.size(); i += std::size_t(o.jobs)) {
                for (int n = 0; n < fights; ++n) Play(o, trials[i]);
                Outcome outcome{trials[i].won, trials[i].lead};
                if (write(ends[1], &outcome, sizeof(outcome)) != sizeof(outcome)) _exit(1);
            }
            _exit(0);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    for (std::size_t i = 0; i < trials.size(); ++i) {
        Outcome outcome;
        if (read(pipes[i % pipes.size()], &outcome, sizeof(outcome)) != sizeof(outcome)) std::abort();
        trials[i].won = outcome.won, trials[i].lead = outcome.lead, trials[i].fights += fights;
    }
    for (int from : pipes) close(from);
    while (wait(nullptr) > 0) {
    }
    std::ranges::stable_sort(trials, std::greater(), &Trial::Promise);
    if (trials.size() > left) trials.resize(left);
}

std::vector<Trial> AllRows(std::size_t part) {
    std::vector<Trial> trials;
    std::set<std::vector<int>> known;
    int count = int(std::size(ButtonRow::buttons));
    for (int length = 1, rows = count; length <= 4; ++length, rows *= count)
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
            if (same == length && known.insert(least).second && known.size() % part == 0)
                trials.push_back({.row = {least}});
        }
    return trials;
}

std::vector<Trial> BestRows(const Options& o) {
    std::vector<Trial> paced;
    for (std::span<const int> paces : {std::span<const int>(Quick), std::span<const int>(Slow)}) {
        auto trials = AllRows(std::size_t(o.part));
        for (Trial& trial : trials) trial.paces = paces;
        Try(o, trials, 4, trials.size() / 3);
        Try(o, trials, 8, trials.size() / 4);
        for (const Trial& trial : trials)
            for (int frames : paces) paced.push_back({.row = {trial.row.presses, frames}});
    }
    Try(o, paced, 6, paced.size() / 5);
    Try(o, paced, 18, 100);
    Try(o, paced, 76, std::size_t(o.show));
    // New seeds, because the old ones have selected these trials.
    for (Trial& trial : paced) trial = {.row = trial.row, .seed = 20000};
    Try(o, paced, o.fights);
    std::ranges::stable_sort(paced, std::greater(), &Trial::Wins);
    return paced;
}

std::vector<Trial> Players(const Options& o, std::initializer_list<float> skills) {
    std::vector<Trial> players;
    for (float skill : skills) players.push_back({.skill = skill, .seed = 20000});
    Try(o, players, o.fights);
    std::ranges::sort(players, {}, &Trial::skill);
    return players;
}

void PrintTable(Options o) {
    fmt::print("wins in {} fights   random   skill 0.1   skill 0.5   skill 0.9   best row\n", o.fights);
    for (int difficulty : {25, 50, 75, 90}) {
        o.difficulty = difficulty;
        fmt::print("difficulty {:3}     ", difficulty);
        for (const Trial& player : Players(o, {-1, 0.1f, 0.5f, 0.9f})) fmt::print("{:6.1f} %    ", player.Wins() * 100);
        std::fflush(stdout);
        if (o.show > 0) {
            Trial best = BestRows(o).front();
            fmt::print("{:.1f} %: {}", best.Wins() * 100, best.row.Name());
        }
        fmt::print("\n");
    }
}

void PrintRow(Options o, const std::string& name) {
    for (int difficulty : {25, 50, 75, 90}) {
        o.difficulty = difficulty;
        std::vector<Trial> trials(std::size_t(o.jobs), {.row = ButtonRow::Read(name), .seed = 20000});
        for (std::size_t i = 0; i < trials.size(); ++i) trials[i].seed += unsigned(i) * 100000;
        Try(o, trials, o.fights / o.jobs);
        double wins = 0;
        for (const Trial& trial : trials) wins += trial.Wins() / double(trials.size());
        fmt::print("difficulty {:3}  {:5.1f} %\n", difficulty, wins * 100);
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options o;
    std::string what;
    CommandLine line(count, arguments);
    line("--robot", o.robot), line("--opponent", o.opponent), line("--difficulty", o.difficulty);
    line("--fights", o.fights), line("--jobs", o.jobs), line("--level", o.level), line("--behaviour", o.behaviour);
    line("--show", o.show), line("--part", o.part), line("table|ROW", what);
    line.End();
    if (what == "table") return PrintTable(o), 0;
    if (!what.empty()) return PrintRow(o, what), 0;
    for (const Trial& trial : BestRows(o)) fmt::print("{:5.1f}%  {}\n", trial.Wins() * 100, trial.row.Name());
    for (const Trial& player : Players(o, {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}))
        fmt::print("{:5.1f}%  varied, skill {}\n", player.Wins() * 100, player.skill);
}
