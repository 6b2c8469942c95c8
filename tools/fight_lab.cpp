// Plays many fights without drawing, and prints their length, winners and moves, for tuning the data of fights.
//   fight_lab [fights] [--player ai|human|random|light[+DOWN]|heavy[+UP]|block|counter|patient|nothing] [--skill 0..1]
//             [--player waiter|slowwaiter|latewaiter|ropewaiter|specialwaiter|jabwaiter|reader|slowreader|learner]:
//             players who wait for the opponent in different ways
//             [--player wordfighter|wordwaiter|wordpoker]: players who know and follow only the words on the screen.
//             While there is no word, a wordfighter fights and the others wait. A wordpoker also strikes when the
//             screen says LEAP ONCE IT JUMPS.
//             [--player "J, Space, left+J every 14 frames"]: presses these buttons in turn without looking
//             [--strong 2]: the opponent has this many times the health and damage
//             [--difficulty 0..100]: of the opponent's AI; [--versus 0..100]: of the AI on the player's side
//             [--robots n] [--match type] [--level n] [--seed n] [--jobs n] [--moves] [--choices] [--list]
//             [--only n]: plays only this fight, and prints what happens
//             [--catalogue]: robots of the catalogue with their abilities, all of the same rarity and rank in a fight
//             [--shown]: the AI's random numbers are those of the game, and the same in each fight. Otherwise each
//             fight has its own; [--draws n]: the same in each fight, but not those of the game
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstring>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "CommandLine.h"
#include "Jobs.h"
#include "MoveCapturer.h"
#include "WordHands.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "robots/CharMasterCollection.h"

namespace {

struct Options {
    int fights = 100, difficulty = 50, versus = -1, robots = 1, seed = 1, jobs = 1, level = 10;
    float skill = 0.5f, strong = 1;
    std::string player = "ai";
    eMatchType match = eMatchType::STANDARD;
    bool moves = false, choices = false, list = false, catalogue = false;
    int draws = -1;  // seed of the AI's random numbers, the same for each fight
    int only = -1;
};

struct GuardTimes {
    static constexpr int Seen = 15;  // frames after which a lowered guard counts as over
    int frames = 0, lowered = 0;     // length of the present guard, and frames since it was lowered
    int longest = 0, sum = 0, count = 0;
    // With `areBoth`, a guard counts only while the player guards as well.
    void Step(const AnimationController& opponent, bool areBoth) {
        const AnimationController& other = *opponent.Opponent();
        bool isStruck = opponent.IsInReaction() || other.IsInOffense() || (areBoth && !other.IsInBlock());
        if (!isStruck && opponent.IsInBlock()) frames += 1 + std::exchange(lowered, 0);
        else if (frames > 0 && (isStruck || !opponent.IsInIdle() || ++lowered >= Seen)) End();
    }
    void End() {
        longest = std::max(longest, frames), sum += frames, ++count;
        frames = lowered = 0;
    }
};

struct Report {
    float seconds = 0;
    int winner = 0;  // 0: the fight didn't end
    int number = 0, errors = 0;
    int rounds = 0;
    GuardTimes guard, bothGuard;
    std::array<int, 70> entered[2]{};
    MoveCapturer choices;
};

// Simulated players by name. `skill` is how often they react, from 0 to 1.
std::map<std::string, FightHands::Waiting> WaysToWait(float skill) {
    using enum FightHands::Waiting::Answer;
    return {{"waiter", {.heeds = skill}},
            {"slowwaiter", {.react = 24, .heeds = skill}},
            {"latewaiter", {.answers = {LeapLate}, .heeds = skill}},
            {"ropewaiter", {.heeds = skill, .isAtRopes = true}},
            {"specialwaiter", {.heeds = skill, .wantsSpecials = true}},
            {"jabwaiter", {.answers = {Strike}, .heeds = skill}},
            {"slowreader", {.answers = {Read}, .react = 24, .heeds = skill}},
            {"reader", {.answers = {Read}, .heeds = skill}},
            {"learner", {.answers = {Leap, Strike, LeapLate}, .heeds = skill}}};
}

// Presses buttons in turn without looking. `name` is such as "J, Space, left+J every 14 frames".
HeadlessFight::Hands Row(const std::string& name, unsigned seed) {
    using enum ANALOG_STATE;
    static const std::map<std::string, FightControls> buttons = {{"J", {.light = true}},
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
    std::size_t every = name.find(" every ");
    std::vector<FightControls> controls;
    for (const std::string& one : Split(name.substr(0, every), ", ")) controls.push_back(buttons.at(one));
    return FightHands::Row(seed, controls, ParseInt(Split(name.substr(every + 7), " ")[0]));
}

HeadlessFight::Hands HandsOf(const Options& o, unsigned seed) {
    if (o.player == "human") return FightHands::Human(seed, o.skill);
    if (o.player == "random") return FightHands::Random(seed);
    if (o.player.find(" every ") != o.player.npos) return Row(o.player, seed);
    std::string_view player = o.player, button = player.substr(0, player.find('+'));
    ANALOG_STATE stick = ANALOG_STATE::NULL_;
    if (button.size() < player.size()) stick = ParseEnum(player.substr(button.size() + 1), stick);
    if (button == "light") return FightHands::Light(stick);
    if (button == "heavy") return FightHands::Heavy(stick);
    if (o.player == "block") return FightHands::BlockAndHeavy();
    if (o.player == "counter") return FightHands::Counter();
    if (o.player == "patient") return FightHands::Patient(seed);
    if (o.player == "nothing") return FightHands::Nothing();
    using Way = WordHands::Way;
    static const std::map<std::string, Way> byWords = {
        {"wordfighter", Way::Fights}, {"wordwaiter", Way::Waits}, {"wordpoker", Way::Pokes}};
    if (auto way = byWords.find(o.player); way != byWords.end()) {
        auto hands = std::make_shared<WordHands>(seed, o.skill, way->second);
        return [=](AnimationController& robot) { return (*hands)(robot); };
    }
    auto ways = WaysToWait(o.skill);
    if (auto way = ways.find(o.player); way != ways.end()) return FightHands::Waiter(seed, way->second);
    return {};
}

struct Counter : engine::Tracked {
    Report* report = nullptr;
    bool isTold = false;
    Counter() { AnimationController::OnStateChangeEvent.Add(this, &Counter::Count); }
    void Capture(MajorChoice choice) { report->choices.Capture(choice); }
    void Count(AnimationController* fighter, CharacterState, CharacterState now) {
        ++report->entered[fighter->playerNum - 1].at(std::size_t(now));
        if (isTold)
            fmt::print("{:8.2f} {} {}: {}, {:.0f} health, {:.2f} apart, fight {}\n", Time::Unscaled(),
                       fighter->playerNum == 1 ? "player  " : "opponent", fighter->m_tagPlayer->index, NameOf(now),
                       fighter->m_HealthManager ? fighter->m_HealthManager->m_CurrentHealth : 0,
                       fighter->footing.dist_between, NameOf(GameStateMachine::State));
    }
};

Ptr<CharacterDetails> CatalogueRobot(engine::Random& draw, eRarity rarity, int rank) {
    std::vector<Ptr<CharacterDetails>> fitting;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == rarity) fitting.push_back(robot);
    auto robot = draw.Pick(fitting)->Copy();
    robot->InitCharacterDetailsForRankAndLevel(std::min(rank, robot->MaxRank()), 5, 1);
    return robot;
}

Report Play(const Options& o, int number) {
    Report report;
    report.number = number;
    Log::SetListener(
        [&](Log::Level level, std::string_view, std::string_view) { report.errors += level == Log::Level::Error; });
    Counter counter;
    counter.report = &report;
    counter.isTold = o.only >= 0;
    NewAIController::OnChoice.Add(&counter, &Counter::Capture);
    unsigned seed = unsigned(o.seed * 100003 + number);
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.matchType = o.match;
    setup.aiDifficulty = o.difficulty;
    setup.playerAIDifficulty = o.versus;
    setup.aiSeed = o.draws < 0 ? seed * 2 : unsigned(o.draws);
    setup.playerLevel = o.level;
    engine::Random draw(seed);
    eRarity rarity = eRarity(draw.Range(0, 4));
    int rank = draw.Range(0, 4);
    auto robot = [&](float strong) {
        return o.catalogue ? CatalogueRobot(draw, rarity, rank) : HeadlessFight::Robot(600 * strong, 20 * strong);
    };
    HeadlessFight::Team player, opponent;
    for (int i = 0; i < o.robots; ++i) player.push_back(robot(1)), opponent.push_back(robot(o.strong));
    HeadlessFight fight(player, opponent, setup, HandsOf(o, seed));
    fight.onStep = [&] {
        const AnimationController* opponent = Fight::Current().teams.GetCurrentOpponent();
        if (opponent && GameStateMachine::State == ZELTGameState::Fight_With_AI)
            report.guard.Step(*opponent, false), report.bothGuard.Step(*opponent, true);
    };
    bool ended = fight.Run(1200);
    report.seconds = fight.Seconds();
    report.winner = !ended ? 0 : fight.PlayerWon() ? 1 : 2;
    report.rounds = fight.Rounds();
    Log::SetListener({});
    return report;
}

std::vector<Report> PlayAll(const Options& o) {
    auto reports = PlayInJobs<Report>(
        o.fights, o.jobs, [&](int i) { return o.only < 0 || i == o.only ? Play(o, i) : Report{.number = -1}; });
    std::erase_if(reports, [](const Report& report) { return report.number < 0; });
    return reports;
}

void PrintMoves(const std::vector<Report>& reports) {
    for (int side = 0; side < 2; ++side) {
        fmt::print("{} a fight:", side ? "opponent" : "player");
        for (std::size_t state = 0; state < 70; ++state) {
            int sum = 0;
            for (const Report& report : reports) sum += report.entered[side][state];
            if (sum) fmt::print(" {} {:.1f}", NameOf(CharacterState(state)), double(sum) / double(reports.size()));
        }
        fmt::print("\n");
    }
    auto third = std::size_t(CharacterState::SpecialMove3);
    auto shown = std::ranges::count_if(
        reports, [=](const Report& report) { return report.entered[0][third] + report.entered[1][third] > 0; });
    fmt::print("a third special move in {:.0f}% of the fights\n", 100 * double(shown) / double(reports.size()));
}

void PrintGuards(const std::vector<Report>& reports) {
    std::vector<int> longest;
    double sum = 0, count = 0;
    int both = 0;
    for (const Report& report : reports)
        both = std::max(both, report.bothGuard.longest), longest.push_back(report.guard.longest),
        sum += report.guard.sum, count += report.guard.count;
    std::ranges::sort(longest);
    fmt::print(
        "  behind his guard with nobody striking: {:.2f} s, {:.0f} times a fight; the longest of a fight {:.2f}, "
        "of all {:.2f}; of both {:.2f}\n",
        sum / std::max(count, 1.0) / 60, count / double(reports.size()), longest[longest.size() / 2] / 60.0,
        longest.back() / 60.0, both / 60.0);
}

void Print(std::vector<Report> reports, const Options& o) {
    if (reports.empty()) return;
    std::ranges::sort(reports, {}, &Report::seconds);
    auto at = [&](double share) { return reports[std::size_t(share * double(reports.size() - 1))].seconds; };
    auto won = std::ranges::count(reports, 1, &Report::winner), open = std::ranges::count(reports, 0, &Report::winner);
    auto even = std::ranges::count_if(reports, [](const Report& r) { return r.seconds >= 40 && r.seconds <= 90; });
    double count = double(reports.size());
    fmt::print(
        "{:7} diff {:3} vs {:3}: player wins {:5.1f}%  seconds 5% {:.0f}  median {:.0f}  95% {:.0f}  40-90 s {:.0f}%  "
        "unended {}\n",
        o.player, o.difficulty, o.versus, 100 * double(won) / count, at(0.05), at(0.5), at(0.95),
        100 * double(even) / count, open);
    PrintGuards(reports);
    std::ranges::sort(reports, {}, &Report::number);
    for (const Report& report : reports)
        if (o.list) fmt::print("  fight {}: {} after {} s\n", report.number, report.winner, report.seconds);
    int told = 0;
    for (const Report& report : reports)
        if ((report.winner == 0 || report.errors) && ++told <= 5)
            fmt::print("  fight {}: {} errors{}\n", report.number, report.errors, report.winner ? "" : ", no end");
    if (o.moves) PrintMoves(reports);
    MoveCapturer choices;
    for (const Report& report : reports) choices.Add(report.choices);
    if (o.choices) fmt::print("the AI chooses {}\n", choices.Display());
}

Options Read(int count, char** arguments) {
    Options o;
    CommandLine line(count, arguments);
    line("--player", o.player), line("--skill", o.skill), line("--strong", o.strong);
    line("--difficulty", o.difficulty), line("--versus", o.versus), line("--robots", o.robots);
    line("--match", o.match), line("--level", o.level), line("--seed", o.seed), line("--jobs", o.jobs);
    line("--moves", o.moves), line("--choices", o.choices), line("--catalogue", o.catalogue), line("--list", o.list);
    if (bool isShown = false; line("--shown", isShown)) o.draws = int(FightSetup().aiSeed);
    line("--draws", o.draws), line("--only", o.only), line("FIGHTS", o.fights);
    line.End();
    return o;
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options options = Read(count, arguments);
    Print(PlayAll(options), options);
}
