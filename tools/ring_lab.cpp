// Plays many headless ring fights and prints how they go:
//   ring_lab [fights] [--match ELIMINATION] [--player person|taps|tap|charge|cards|guard|all|nothing] [--skill 0..1]
//            [--sees seconds] [--care 0..1] [--difficulty 0..100] [--level n] [--robots n] [--window s] [--answer
//            share]
//            [--jobs n] [--seed n] [--only n] [--catalogue]
// "taps" is a person who knows one key for blows, and his cards; the ones after him hammer ten times a second.
#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "Jobs.h"
#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/match/FightHands.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"

namespace {

struct Options {
    int fights = 100, difficulty = 50, jobs = 3, seed = 1, robots = 1, level = 10, only = -1;
    float skill = 0.5f, sees = 0.5f, care = -1;
    std::string player = "person";
    eMatchType match = eMatchType::ELIMINATION;
    bool isCatalogue = false;
};

struct Report {
    float seconds = 0;
    int winner = 0, errors = 0;  // 0: no end
    float health[2]{};
    float idle = 0, longestIdle = 0;  // seconds in which no key of the player's does anything
    ControlsScript::Tally tally[2];
};

// Keys pressed without a look at the screen.
void Hammer(const std::string& way, ControlsScript& robot, int frame, engine::Random& draw) {
    if (frame % 6) return;
    if (way == "tap") robot.Press(eButton::TAP);
    if (way == "charge") robot.Press(eButton::CHARGE);
    if (way == "cards") robot.Press(frame % 12 ? eButton::TAP : eButton(draw.Range(2, 5)));
    if (way == "all") robot.Release(eButton::BLOCK), robot.Press(eButton(draw.Range(0, int(eButton::TAG))));
    if (way != "guard") return;
    bool isResting = frame % 90 < 12;
    if (isResting) robot.Release(eButton::BLOCK), robot.Press(eButton::TAP);
    else if (frame % 90 == 12) robot.Press(eButton::BLOCK);
}

void Teach(const Options& o, ControlsScript& robot, unsigned seed) {
    RingHands::Person person = RingHands::OfSkill(o.skill);
    person.sees = o.sees;
    person.knowsAll = o.player == "person";
    if (o.care >= 0) person.care = o.care;
    robot.Object().Add<RingHands>(person, seed);
}

bool CanAct(RingMatch& match) {
    return match.Exchange().Game() || QTEventManager::IsActive() || match.Player().Role() <= eRingRole::Taunting ||
           (match.Exchange().IsAsking() && match.Player().Role() == eRingRole::Held);
}

// One of the game's own, with its deck, build and abilities.
Ptr<CharacterDetails> CatalogueRobot(engine::Random& draw) {
    auto robot = draw.Pick(CharMasterCollection::Instance().m_CharCollection)->Copy();
    robot->InitCharacterDetailsForRankAndLevel(1, 5, 1);
    robot->InitializeCharAbilities();
    return robot;
}

Report Play(const Options& o, int number) {
    Report report;
    if (o.only >= 0 && o.only != number) return report;
    Log::SetListener([&](Log::Level level, std::string_view, std::string_view text) {
        if (level == Log::Level::Error && ++report.errors == 1) fmt::print("fight {}: {}\n", number, text);
    });
    auto seed = unsigned(o.seed * 100003 + number);
    Random::Game.Seed(seed);
    engine::Random draw(seed);
    FightSetup setup;
    setup.matchType = o.match, setup.aiDifficulty = o.difficulty, setup.playerLevel = o.level;
    {
        HeadlessFight::Team mine, theirs;
        for (int i = 0; i < o.robots; ++i)
            for (auto* team : {&mine, &theirs})
                team->push_back(o.isCatalogue ? CatalogueRobot(draw) : HeadlessFight::Robot());
        HeadlessFight fight(mine, theirs, setup, FightHands::Nothing());
        int frame = 0;
        float idle = 0;
        fight.onStep = [&] {
            RingMatch* match = RingMatch::Current();
            if (!match || match->IsDecided()) return;
            bool isPerson = o.player == "person" || o.player == "taps";
            if (isPerson && !match->Player().Get<RingHands>()) Teach(o, match->Player(), seed);
            Hammer(o.player, match->Player(), ++frame, draw);
            if (!isPerson && draw.Chance(0.15f)) {
                match->Exchange().Tap();
                if (QTEventManager::IsActive()) QTEventManager::Instance().ReceiveInputs(eGestureEventTypes::Tap);
            }
            for (ControlsScript* robot : {&match->Player(), &match->Opponent()}) {
                report.tally[!robot->IsPlayer()] = robot->tally;
                report.health[!robot->IsPlayer()] = robot->Health();
            }
            report.seconds = float(frame) / 60;
            idle = CanAct(*match) ? 0 : idle + 1.0f / 60;
            report.idle += idle > 0 ? 1.0f / 60 : 0, report.longestIdle = std::max(report.longestIdle, idle);
        };
        report.winner = !fight.Run(900) ? 0 : fight.PlayerWon() ? 1 : 2;
    }
    Log::SetListener({});
    return report;
}

void Print(std::vector<Report> reports, const Options& o) {
    std::erase_if(reports, [](const Report& report) { return report.seconds == 0; });
    if (reports.empty()) return;
    std::ranges::sort(reports, {}, &Report::seconds);
    auto at = [&](double share) { return reports[std::size_t(share * double(reports.size() - 1))].seconds; };
    auto mean = [&](auto get) {
        double sum = 0;
        for (auto& report : reports) sum += double(get(report));
        return sum / double(reports.size());
    };
    auto share = [&](auto is) { return 100 * mean(is); };
    fmt::print(
        "{} {} skill {:.1f} sees {:.2f} diff {:3}: wins {:5.1f}%  seconds 5% {:.0f} median {:.0f} 95% {:.0f}  "
        "unended {:.1f}% errors {:.0f}\n",
        NameOf(o.match), o.player, o.skill, o.sees, o.difficulty, share([](auto& r) { return r.winner == 1; }),
        at(0.05), at(0.5), at(0.95), share([](auto& r) { return r.winner == 0; }),
        mean([](auto& r) { return r.errors; }) * reports.size());
    fmt::print("  the player can do nothing for {:.0f}% of the time, {:.1f} s at a stretch (longest {:.1f})\n",
               100 * mean([](auto& r) { return r.idle; }) / mean([](auto& r) { return r.seconds; }),
               mean([](auto& r) { return r.longestIdle; }),
               std::ranges::max(reports, {}, &Report::longestIdle).longestIdle);
    for (int side = 0; side < 2; ++side) {
        using T = ControlsScript::Tally;
        auto of = [&](int T::*member) { return mean([&](auto& r) { return r.tally[side].*member; }); };
        fmt::print(
            "  {}: blows {:.0f} (hasty {:.1f}), parries {:.1f}, charges {:.1f}; cards {:.1f} (guarded {:.1f}, missed "
            "{:.1f}), done {:.1f}; held {:.1f}, could answer {:.1f}, early {:.1f}, answered {:.1f}; pins {:.1f} "
            "(counted out {:.1f}), kicked out {:.1f}; health left {:.0f}%\n",
            side ? "opponent" : "player  ", of(&T::strikes), of(&T::broken), of(&T::parries), of(&T::charges),
            of(&T::cards), of(&T::guarded), of(&T::missed), of(&T::done), of(&T::held), of(&T::couldAnswer),
            of(&T::early), of(&T::answered), of(&T::pins), of(&T::countOuts), of(&T::kickOuts),
            100 * mean([&](auto& r) { return r.health[side]; }));
    }
}

Options Read(int argc, char** argv) {
    Options o;
    RingTuning& rules = RingTuning::Now();
    for (int i = 1; i < argc; ++i) {
        std::string name = argv[i];
        auto value = [&] { return std::string(i + 1 < argc ? argv[++i] : ""); };
        if (name == "--match") o.match = ParseEnum(value(), o.match);
        else if (name == "--player") o.player = value();
        else if (name == "--skill") o.skill = ParseFloat(value());
        else if (name == "--sees") o.sees = ParseFloat(value());
        else if (name == "--care") o.care = ParseFloat(value());
        else if (name == "--difficulty") o.difficulty = ParseInt(value());
        else if (name == "--level") o.level = ParseInt(value());
        else if (name == "--robots") o.robots = ParseInt(value());
        else if (name == "--window") rules.window = ParseFloat(value());
        else if (name == "--answer") rules.answerShare = ParseFloat(value());
        else if (name == "--jobs") o.jobs = ParseInt(value());
        else if (name == "--seed") o.seed = ParseInt(value());
        else if (name == "--only") o.only = ParseInt(value());
        else if (name == "--catalogue") o.isCatalogue = true;
        else o.fights = ParseInt(name, o.fights);
    }
    return o;
}

}  // namespace

int main(int argc, char** argv) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options options = Read(argc, argv);
    Print(PlayInJobs<Report>(options.fights, options.jobs, [&](int number) { return Play(options, number); }), options);
}
