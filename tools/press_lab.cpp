// Plays many fights in which a simulated player sometimes pauses, presses a single button, and waits. Prints which
// presses had no effect, by the robot's state and the time in it. Also prints what the opponent began after a press,
// compared with the same moments without a press.
//   press_lab [fights] [--difficulty 0..100] [--robots n] [--jobs n] [--seed n] [--list n]: prints the first n presses
//             without an effect
//             [--told]: instead, the player follows the words above the opponent; prints how often that works
//             [--guards]: also breaks each guard that is seen for long enough, even without the word
//             [--waits]: only waits behind the guard while there is no word
//             [--late n]: answers OPEN! n frames after the word has gone
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <vector>

#include "CommandLine.h"
#include "Jobs.h"
#include "Told.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

struct Options {
    int fights = 200, difficulty = 50, robots = 2, jobs = 2, seed = 1, list = 0, late = -1;
    bool isTold = false, breaksGuards = false, waits = false;
};

constexpr int Meant = 29;     // frames; later, the player no longer wants what was pressed
constexpr int MeantNow = 11;  // the same for a special move, which costs much
constexpr int Watched = 40;   // frames to watch after a press
constexpr std::array<const char*, 4> Begun = {"guard", "special", "blow", "step aside"};

struct Probe {
    CharacterState state{};  // the robot's state when the button was pressed. `since`: frames that it had lasted
    ZELTGameState fight{};
    int since = 0, number = 0, at = 0;
    ANALOG_STATE stick{};
    char button = 0;     // J, K, S; 0: no press, for comparison; '-': doesn't count
    int couldAfter = 0;  // frames until the robot could have acted; 0: not yet
    bool wasReady = false, isAnswered = false;
    std::array<short, 4> opponent{};  // frame in which the opponent first began each of `Begun`
};

struct Report {
    std::array<Probe, 60> probes{};
    int count = 0;
};

class Hands : public engine::Tracked {
public:
    Hands(unsigned seed, int number, Report& report)
        : human_(FightHands::Human(seed, 0.5f)), chance_(seed), number_(number), report_(report) {
        AnimationController::OnStateChangeEvent.Add(this, &Hands::See);
    }

    FightControls operator()(AnimationController& robot) {
        ++frame_;
        FightControls now = human_(robot);
        if (probe_) return Wait(robot);
        if (--pause_ > 0 || report_.count == int(report_.probes.size())) return now;
        bool isSpecial = robot.battleGauge->IsInSpecial() && chance_.Chance(0.3f);
        probe_ = &report_.probes[std::size_t(report_.count++)];
        *probe_ = {.state = robot.state,
                   .fight = GameStateMachine::State,
                   .since = frame_ - began_,
                   .number = number_,
                   .at = frame_,
                   .stick = chance_.Chance(0.5f) ? ANALOG_STATE::NULL_ : ANALOG_STATE(chance_.Range(0, 5)),
                   .button = chance_.Chance(0.3f)                                             ? '\0'
                             : isSpecial && GameStateMachine::State != ZELTGameState::Special ? 'S'
                             : chance_.Chance(0.5f)                                           ? 'J'
                                                                                              : 'K',
                   .wasReady = robot.bIsReadyToAct && GameStateMachine::State == ZELTGameState::Fight_With_AI};
        // The game refuses special moves against a robot on the floor, and explains why.
        bool isRefused = probe_->button == 'S' && robot.specials.IsOtherLying();
        age_ = waited_ = passed_ = free_ = 0, robot_ = &robot;
        foe_ = robot.Opponent();
        FightControls press{.stick = probe_->stick,
                            .light = probe_->button == 'J',
                            .heavy = probe_->button == 'K',
                            .special = probe_->button == 'S'};
        if (isRefused) probe_->button = '-';
        return press;
    }

private:
    // Waits until both results are known: what the opponent has begun, and whether the press had an effect.
    FightControls Wait(AnimationController& robot) {
        if (&robot != robot_ || robot.Opponent() != foe_)
            probe_->button = '-';  // another robot has come in, for which the press wasn't meant
        bool isSpecial = probe_->button == 'S';
        // Counts only the frames in which the robot could have acted.
        age_ += isSpecial ? !robot.blows.IsStoppedByBlow() && !robot.blows.hasLanded : !robot.IsHeldUp();
        bool isOutOfReach = isSpecial && (States::IsTagging(foe_->state) ||
                                          !robot.footing.IsOpponentInRange(CharacterState::SpecialMove1));
        bool isBusy = !robot.MayBegin() || isOutOfReach;
        bool isKept = isSpecial ? robot.blows.hasLanded : robot.KeepsPresses();
        if (isBusy && !isKept) waited_ = age_;
        bool isLater = isOutOfReach || (isSpecial && robot.specials.IsForestalled());
        free_ = robot.MayBegin() && !robot.IsHeldUp() && !isLater ? free_ + 1 : 0;
        if (free_ == 1 && probe_->couldAfter == 0) probe_->couldAfter = waited_;
        if (free_ == 1 && !probe_->isAnswered && foe_->IsDown()) probe_->button = '-';
        if (!probe_->isAnswered && probe_->button != 'S' && robot.blows.IsOpenForLong()) probe_->button = '-';
        FightControls now{.stick = probe_->stick};
        if (++passed_ >= Watched && (probe_->isAnswered || !probe_->button || free_ > 5 || passed_ > 300))
            probe_ = nullptr, pause_ = chance_.Range(20, 140);
        return now;
    }
    void See(AnimationController* fighter, CharacterState, CharacterState state) {
        if (fighter->IsUserRobot()) {
            began_ = frame_;
            if (probe_)
                probe_->isAnswered |=
                    States::IsOffensive(state) || States::IsSpecial(state) || States::IsSpecialFail(state);
            return;
        }
        if (!probe_ || fighter->blows.IsStoppedByBlow()) return;
        int kind = States::IsBlock(state)                                     ? 0
                   : States::IsSpecial(state) || States::IsSpecialFail(state) ? 1
                   : States::IsOffensive(state)                               ? 2
                   : fighter->IsInDodge()                                     ? 3
                                                                              : -1;
        if (kind >= 0 && probe_->opponent[std::size_t(kind)] == 0)
            probe_->opponent[std::size_t(kind)] = short(passed_ + 1);
    }

    HeadlessFight::Hands human_;
    engine::Random chance_;
    int number_, frame_ = 0, began_ = 0, pause_ = 60, age_ = 0, waited_ = 0, passed_ = 0, free_ = 0;
    Report& report_;
    Probe* probe_ = nullptr;
    AnimationController* robot_ = nullptr;
    Ref<AnimationController> foe_;
};

Report Play(const Options& o, int number) {
    Report report;
    unsigned seed = unsigned(o.seed * 100003 + number);
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = o.difficulty, setup.playerLevel = 10, setup.aiSeed = seed * 2;
    HeadlessFight::Team player, opponent;
    for (int i = 0; i < o.robots; ++i)
        player.push_back(HeadlessFight::Robot()), opponent.push_back(HeadlessFight::Robot());
    Hands hands(seed, number, report);
    HeadlessFight fight(player, opponent, setup, [&](AnimationController& robot) { return hands(robot); });
    fight.Run(200);
    return report;
}

ObedientHands::Tally PlayTold(const Options& o, int number) {
    ObedientHands::Tally tally;
    unsigned seed = unsigned(o.seed * 100003 + number);
    Random::Game.Seed(seed);
    engine::Random chance(seed);
    auto robot = [&] {
        return HeadlessFight::Team{
            HeadlessFight::RobotLike(chance.Pick(CharMasterCollection::Instance().m_CharCollection)->m_prefabName)};
    };
    FightSetup setup;
    setup.aiDifficulty = o.difficulty, setup.playerLevel = 10, setup.aiSeed = seed * 2;
    ObedientHands hands(
        seed, tally, {.late = o.late, .breaksGuards = o.breaksGuards, .isListing = o.list > number, .waits = o.waits});
    HeadlessFight fight(robot(), robot(), setup, [&](AnimationController& own) { return hands(own); });
    fight.Run(200);
    return tally;
}

void PrintTold(const std::vector<ObedientHands::Tally>& tallies) {
    fmt::print("{:18}{:>8}{:>8}{:>10}{:>8}{:>10}{:>14}\n", "", "shown", "read", "could act", "worked", "not come",
               "untrue frames");
    for (std::size_t i = 0; i < ObedientHands::Words.size(); ++i) {
        ToldWord all;
        for (const auto& tally : tallies) all += tally[i];
        auto share = [&](int count) { return 100.0 * count / std::max(all.read, 1); };
        fmt::print("{:18}{:8}{:8}{:8.0f} %{:6.0f} %{:8.0f} %{:14}\n", ObedientHands::Words[i], all.shown, all.read,
                   share(all.followed), share(all.worked), share(all.idle), all.untrue);
    }
}

struct Lost {
    int pressed = 0, lost = 0;
    std::map<int, int> frames;  // lost presses, by the frames since the state began, in steps of ten
};

void PrintLost(const std::vector<Probe>& probes, int list) {
    std::map<std::string, Lost> states;
    int pressed = 0, lost = 0;
    for (const Probe& probe : probes) {
        int meant = probe.button == 'S' ? MeantNow : Meant;
        if (!probe.button || probe.button == '-' ||
            (!probe.isAnswered && (probe.couldAfter == 0 || probe.couldAfter > meant)))
            continue;
        Lost& row = states[fmt::format("{:28} {:13} {}", NameOf(probe.state), NameOf(probe.fight),
                                       probe.wasReady ? "ready" : "")];
        ++row.pressed, ++pressed;
        if (probe.isAnswered) continue;
        ++row.lost, ++lost, ++row.frames[probe.since / 10 * 10];
        if (--list >= 0)
            fmt::print("  fight {}, frame {}: {} with {} after {} frames of {}, could act after {}\n", probe.number,
                       probe.at, probe.button, NameOf(probe.stick), probe.since, NameOf(probe.state), probe.couldAfter);
    }
    fmt::print("{} presses, {} lost ({:.1f} %)\n", pressed, lost, 100.0 * lost / std::max(pressed, 1));
    for (const auto& [name, row] : states) {
        if (row.lost == 0) continue;
        fmt::print("{} {:4} of {:4}  after", name, row.lost, row.pressed);
        for (auto [from, count] : row.frames) fmt::print(" {}+:{}", from, count);
        fmt::print("\n");
    }
}

void PrintAnswers(const std::vector<Probe>& probes) {
    constexpr int Step = 3;
    fmt::print("\nbegun by the opponent, of 1000 moments: after a press / without one\nframes    ");
    for (const char* name : Begun) fmt::print("{:>18}", name);
    for (int from = 1; from < 40; from += Step) {
        fmt::print("\n{:3} to {:2} ", from, from + Step - 1);
        for (std::size_t kind = 0; kind < Begun.size(); ++kind) {
            double share[2];
            for (bool isPressed : {false, true}) {
                int all = 0, begun = 0;
                for (const Probe& probe : probes) {
                    if (!probe.wasReady || (probe.button != 0) != isPressed || probe.button == 'S') continue;
                    ++all, begun += probe.opponent[kind] >= from && probe.opponent[kind] < from + Step;
                }
                share[isPressed] = 1000.0 * begun / std::max(all, 1);
            }
            fmt::print("{:9.0f} / {:5.0f} ", share[1], share[0]);
        }
    }
    fmt::print("\n");
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options o;
    CommandLine line(count, arguments);
    line("--difficulty", o.difficulty), line("--robots", o.robots), line("--jobs", o.jobs), line("--seed", o.seed);
    line("--list", o.list), line("--late", o.late), line("--told", o.isTold);
    if (line("--guards", o.breaksGuards) | line("--waits", o.waits)) o.isTold = true;
    line("FIGHTS", o.fights);
    line.End();
    if (o.isTold) {
        PrintTold(PlayInJobs<ObedientHands::Tally>(o.fights, o.jobs, [&](int i) { return PlayTold(o, i); }));
        return 0;
    }
    std::vector<Probe> probes;
    for (const Report& report : PlayInJobs<Report>(o.fights, o.jobs, [&](int i) { return Play(o, i); }))
        probes.insert(probes.end(), report.probes.begin(), report.probes.begin() + report.count);
    PrintLost(probes, o.list);
    PrintAnswers(probes);
}
