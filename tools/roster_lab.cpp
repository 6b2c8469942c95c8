// Lets all robots of one rarity fight each other, and prints how often each wins, for balancing the roster. A simulated
// player controls one side and the AI the other, and each robot plays on both sides. The AI's difficulty is set so that
// both sides win half of the fights. The robots' classes have their normal effect.
//   roster_lab [rarity] [fights for each pair] [jobs] [tune]
// With "tune", it also changes the factors of each robot in content/, so that its victories fit its rating better.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <random>
#include <regex>
#include <vector>

#include "core/CharacterTypes.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "fight/match/FightHands.h"
#include "robots/CharMasterCollection.h"

namespace {

struct Report {
    int left = 0, right = 0;  // indices of the robots
    int winner = 0;           // 0: the fight didn't end
    float seconds = 0;
};

Report Play(const std::vector<Ptr<CharacterDetails>>& robots, int left, int right, unsigned seed) {
    auto fit = [&](int index) {
        Ptr<CharacterDetails> robot = robots[std::size_t(index)]->Copy();
        robot->InitCharacterDetailsForMaxRankAndLevel();
        return robot;
    };
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiSeed = seed, setup.aiDifficulty = 83, setup.playerLevel = 20;
    HeadlessFight fight({fit(left)}, {fit(right)}, setup, FightHands::Human(seed, 0.5f));
    Report report{left, right, 0, 0};
    if (fight.Run(1200)) report.winner = fight.PlayerWon() ? 1 : 2;
    report.seconds = fight.Seconds();
    return report;
}

std::vector<Report> PlayAll(const std::vector<Ptr<CharacterDetails>>& robots, int fights, int jobs) {
    std::vector<int> pipes;
    int count = int(robots.size());
    // The first seed is random, because always the same fights would tune the robots only for these.
    unsigned first = std::random_device()();
    for (int job = 0; job < jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            int number = 0;
            for (int left = 0; left < count; ++left)
                for (int right = 0; right < count; ++right)
                    for (int i = 0; i < fights && left != right; ++i) {
                        if (++number % jobs != job) continue;
                        Report report = Play(robots, left, right, first + unsigned(number));
                        if (write(ends[1], &report, sizeof(report)) != sizeof(report)) _exit(1);
                    }
            _exit(0);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    std::vector<Report> reports;
    for (int from : pipes)
        for (Report report; read(from, &report, sizeof(report)) == sizeof(report);) reports.push_back(report);
    while (wait(nullptr) > 0) {
    }
    return reports;
}

struct Row {
    std::string name;
    int fights = 0, wins = 0, asLeft = 0;
    float seconds = 0;
    Ptr<CharacterDetails> robot;
    double promised = 0.5;  // expected part of victories, from the robot's rating and those of the others

    double Wins() const { return double(wins) / fights; }
};

void SetPromises(std::vector<Row>& rows) {
    double sum = 0;
    for (const Row& row : rows) sum += row.robot->m_MaxCharRating;
    for (Row& row : rows) row.promised = 0.5 + 1.5 * (row.robot->m_MaxCharRating * double(rows.size()) / sum - 1);
}

// Lowers a robot's health and damage by 1 % for each 6 % of victories too many, and raises them for each 6 % too few.
void Tune(const Row& row) {
    std::string path =
        fmt::format("{}/08_CharacterDataAssets/Characters/{}.json", Files::ContentFolder(), row.robot->m_prefabName);
    auto text = Files::Read(path);
    if (!text) return fmt::print("{}\n", text.Error());
    for (const char* name : {"m_healthFactor", "m_damageFactor"}) {
        std::smatch found;
        if (!std::regex_search(*text, found, std::regex(fmt::format("\"{}\": ([0-9.]+)", name)))) continue;
        double factor = std::stod(found[1]) * (1 - 0.16 * (row.Wins() - row.promised));
        text->replace(std::size_t(found.position(1)), std::size_t(found.length(1)), fmt::format("{:.3f}", factor));
    }
    if (auto written = Files::WriteWhole(path, *text); !written) fmt::print("{}\n", written.Error());
}

}  // namespace

int main(int argc, char** argv) {
    Log::SetConsoleLevel(Log::Level::Error);
    eRarity rarity = ParseEnum(argc > 1 ? argv[1] : "STAR_3", eRarity::STAR_3);
    int fights = argc > 2 ? std::atoi(argv[2]) : 1, jobs = argc > 3 ? std::atoi(argv[3]) : 2;
    std::vector<Ptr<CharacterDetails>> robots;
    std::vector<Row> rows;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == rarity && robot->m_eNames != eCharacterNames::Platzhalter) {
            robots.push_back(robot);
            rows.push_back({.name = fmt::format("{} ({})", NameOf(robot->m_eNames), NameOf(robot->m_characterColors)),
                            .robot = robot});
        }
    SetPromises(rows);
    std::vector<float> lengths;
    int leftWins = 0, open = 0;
    for (const Report& report : PlayAll(robots, fights, jobs)) {
        for (int side : {1, 2}) {
            Row& row = rows[std::size_t(side == 1 ? report.left : report.right)];
            ++row.fights;
            row.wins += report.winner == side;
            row.seconds += report.seconds;
        }
        leftWins += report.winner == 1;
        open += report.winner == 0;
        if (report.winner == 0)
            fmt::print("no end: {} against {}\n", rows[std::size_t(report.left)].name,
                       rows[std::size_t(report.right)].name);
        lengths.push_back(report.seconds);
    }
    if (lengths.empty()) return 1;
    std::ranges::sort(lengths);
    std::ranges::sort(rows, std::greater(), &Row::Wins);
    for (const Row& row : rows)
        fmt::print("{:26} wins {:5.1f}% of {:4.1f}%  {:4.0f} s\n", row.name, 100 * row.Wins(), 100 * row.promised,
                   row.seconds / float(row.fights));
    double square = 0;
    for (const Row& row : rows) square += std::pow(row.Wins() - row.promised, 2);
    fmt::print("{:.1f}% off on average; chance alone makes {:.1f}%\n", 100 * std::sqrt(square / double(rows.size())),
               50 / std::sqrt(double(rows[0].fights)));
    if (argc > 4 && argv[4] == std::string_view("tune")) std::ranges::for_each(rows, Tune);
    fmt::print("{} fights, median {:.0f} s, player's side wins {:.1f}%, {} without an end\n", lengths.size(),
               lengths[lengths.size() / 2], 100.0 * leftWins / double(lengths.size()), open);
}
