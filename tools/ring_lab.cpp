// Plays many ring fights without drawing, and prints how they go:
//   ring_lab [fights] [--match ELIMINATION] [--player person|taps|tap|charge|cards|guard|all|nothing|chaos
//            |waiter|waitercards|stopper|leaper]
//            [--skill 0..1] [--sees seconds] [--care 0..1] [--charge 0..1] [--difficulty 0..100] [--level n]
//            [--robots n] [--answer share] [--jobs n] [--seed n] [--only n] [--catalogue] [--tell]
// The players: "person" knows everything. "taps" knows one key for blows, and the cards. "tap", "charge" and "cards"
// press these keys ten times a second without looking, "cards" with blows in between. "guard" holds the guard and
// strikes every one and a half seconds, and "all" presses random keys. "waiter" holds the guard, stops charges, and
// hits an opponent that is open. "waitercards" also uses cards, "leaper" leaps back from charges, and "stopper" only
// stops charges. They react --sees seconds after reading a word; with --skill 0.9, they follow nine of ten words.
// "chaos" does anything that may bring a fight to a halt, best with --catalogue and --robots 3, and prints such fights.
// --tell prints what both robots do, best with --only 0. tools/hunter.cpp plays with programs of keys.
#include <fmt/format.h>

#include <algorithm>
#include <bitset>
#include <numeric>
#include <optional>
#include <string>

#include "CommandLine.h"
#include "Jobs.h"
#include "RingChaos.h"
#include "RingFairness.h"
#include "RingWords.h"
#include "core/AbilityTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

struct Options {
    int fights = 100, difficulty = -1, jobs = 2, seed = 1, robots = 1, level = 10, only = -1;
    float skill = 0.5f, sees = -1, care = -1, charge = -1;
    std::string player = "person";
    eMatchType match = eMatchType::NONE;
    bool isCatalogue = false, isTold = false, isFair = false;
};

struct Report {
    float seconds = 0;
    int winner = 0, errors = 0;  // winner 0: the fight didn't end
    float health[2]{};
    float idle = 0, longestIdle = 0;  // seconds in which none of the player's keys has an effect
    float longestLull = 0;            // seconds in which the opponent only stands before a player who does nothing
    float still = 0,
          longestStill = 0;  // seconds in which both robots only stand, walk or guard: in all, and at a stretch
    float beaten = 0;        // seconds for which the player's robot stands without health
    ControlsScript::Tally tally[2];
    RingFaults faults;
    WordCounts words{};
    RingChaos::Text stuck{};
    std::bitset<2048> started;  // abilities that have started, by AbilityNumber
};

// A number for each ability of the catalogue's robots.
std::size_t AbilityNumber(const Contender& fighter, const AbilityBase& ability) {
    const auto& all = CharMasterCollection::Instance().m_CharCollection;
    auto own = std::ranges::find_if(all, [&](auto& one) {
        return one->m_eNames == fighter.robot->m_eNames && one->m_characterRarity == fighter.robot->m_characterRarity;
    });
    std::size_t number = 8 * std::size_t(own - all.begin());
    for (const auto& [id, one] : fighter.m_MyAbilities) {
        if (one.Get() == &ability) break;  // compares the ability itself, because a random ability changes its id
        ++number;
    }
    return number;
}

void Hammer(const std::string& way, ControlsScript& robot, int frame, engine::Random& draw) {
    if (frame % 6) return;
    if (way == "tap") robot.Press(eButton::TAP);
    if (way == "charge") robot.Press(eButton::CHARGE);
    if (way == "cards") robot.Press(frame % 12 ? eButton::TAP : eButton(draw.Range(2, 5)));
    if (way != "guard") return;
    bool isResting = frame % 90 < 12;
    if (isResting) robot.Release(eButton::BLOCK), robot.Press(eButton::TAP);
    else if (frame % 90 == 12) robot.Press(eButton::BLOCK);
}

void Teach(const Options& o, ControlsScript& robot, unsigned seed) {
    RingHands::Person person = RingHands::OfSkill(o.skill);
    if (o.sees >= 0) person.sees = o.sees;
    person.knowsAll = o.player == "person";
    if (o.care >= 0) person.care = o.care;
    if (o.charge >= 0) person.charge = o.charge;  // how often a charge replaces a blow
    robot.Object().Add<RingHands>(person, seed);
}

bool IsWaiting(const std::string& player) {
    return player == "waiter" || player == "waitercards" || player == "stopper" || player == "leaper" ||
           player == "watcher";
}
void TeachToWait(const Options& o, ControlsScript& robot, unsigned seed) {
    WaitingHands::Way way{.heeds = o.skill, .strikesOpen = o.player != "stopper"};
    if (o.sees >= 0) way.sees = o.sees;
    way.leaps = o.player == "leaper", way.playsCards = o.player == "waitercards",
    way.watchesArms = o.player == "watcher";
    robot.Object().Add<WaitingHands>(way, seed);
}

bool CanAct(RingMatch& match) {
    return match.Exchange().Game() || QTEventManager::IsActive() || match.Player().Role() <= eRingRole::Taunting ||
           (match.Exchange().IsAsking() && match.Player().Role() == eRingRole::Held);
}

Ptr<CharacterDetails> CatalogueRobot(engine::Random& draw) {
    auto robot = draw.Pick(CharMasterCollection::Instance().m_CharCollection)->Copy();
    robot->InitCharacterDetailsForRankAndLevel(1, 5, 1);
    return robot;
}

void Tell(const RingMatch& match, int frame) {
    static std::string last;
    std::string now;
    for (const ControlsScript* robot : {&match.Player(), &match.Opponent()}) {
        bool strikes = robot->Role() == eRingRole::Striking || robot->Role() == eRingRole::Gripping;
        std::string does = fmt::format("{} {}", NameOf(robot->Role()), strikes ? robot->Playing().m_key : "");
        now += fmt::format("  {:26} {:4.0f}% {:4.1f}", does, 100 * robot->Health(), robot->Energy().Value());
    }
    if (now.substr(0, 28) + now.substr(40, 28) != last) fmt::print("{:6.2f}{}\n", float(frame) / 60, now);
    last = now.substr(0, 28) + now.substr(40, 28);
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
        if (o.isCatalogue)
            PanelGamePlayerEvents::OnAbilityInitEvent.Add(&fight, [&](int, AbilityBase* ability) {
                if (ability->m_owner) report.started.set(AbilityNumber(*ability->m_owner, *ability));
            });
        RingFairness fairness(report.faults);
        PressProbe probe;
        std::optional<RingChaos> chaos;
        if (o.player == "chaos") chaos.emplace(report.stuck, draw);
        std::optional<ObedientHands> obedient;
        int frame = 0;
        float idle = 0, lull = 0, still = 0;
        fight.onStep = [&] {
            RingMatch* match = RingMatch::Current();
            if (match && chaos) chaos->Step(*match);
            if (!match || match->IsDecided()) return;
            bool isBlind = o.player == "all";
            bool thinksToo = chaos && number % 2;
            bool isPerson = o.player == "person" || o.player == "taps" || thinksToo;
            if (isPerson && !match->Player().Get<RingHands>()) Teach(o, match->Player(), seed);
            bool waits = IsWaiting(o.player);
            if (waits && !match->Player().Get<RingHands>()) TeachToWait(o, match->Player(), seed);
            if (isBlind && !match->Player().Get<BlindHands>())
                match->Player().Object().Add<BlindHands>(std::vector<eButton>(), 24, seed);
            if (o.player == "probe") probe.Step(match->Player(), report.faults, draw);
            Hammer(o.player, match->Player(), ++frame, draw);
            if (!isPerson && !isBlind && !waits && draw.Chance(0.15f)) {
                match->Exchange().Tap();
                QTEventManager::DoAsAsked();
            }
            for (ControlsScript* robot : {&match->Player(), &match->Opponent()}) {
                report.tally[!robot->IsPlayer()] = robot->tally;
                report.health[!robot->IsPlayer()] = robot->Health();
            }
            if (o.isFair && o.player == "person") {
                if (!obedient) obedient.emplace(report.words, number % 2 == 0);
                obedient->Step(*match);
            }
            if (o.isTold) Tell(*match, frame);
            if (!match->Lesson().IsAsking()) fairness.Step(*match);
            report.seconds = float(frame) / 60;
            idle = CanAct(*match) ? 0 : idle + 1.0f / 60;
            CharacterState does = match->Opponent().Robot().GetState();
            bool isLull = match->Player().Role() == eRingRole::Free && match->Opponent().IsFree() &&
                          does != CharacterState::Forward && does != CharacterState::Backward;
            lull = isLull ? lull + 1.0f / 60 : 0, report.longestLull = std::max(report.longestLull, lull);
            still = match->Player().IsFree() && match->Opponent().IsFree() ? still + 1.0f / 60 : 0;
            report.beaten += match->Player().IsBeaten() ? 1.0f / 60 : 0;
            report.still += still > 0 ? 1.0f / 60 : 0, report.longestStill = std::max(report.longestStill, still);
            report.idle += idle > 0 ? 1.0f / 60 : 0, report.longestIdle = std::max(report.longestIdle, idle);
        };
        report.winner = !fight.Run(900) ? 0 : fight.PlayerWon() ? 1 : 2;
        if (obedient) obedient->End(report.winner == 1);
        if (report.stuck[0]) fmt::print("fight {} {}\n", number, report.stuck.data());
    }
    Log::SetListener({});
    return report;
}

void PrintAbilities(const std::vector<Report>& reports) {
    std::bitset<2048> started;
    for (const Report& report : reports) started |= report.started;
    int all = 0, asleep = 0;
    for (const auto& known : CharMasterCollection::Instance().m_CharCollection) {
        auto robot = known->Copy();
        robot->InitCharacterDetailsForRankAndLevel(1, 5, 1);
        const Contender fighter(robot);
        for (const auto& [id, ability] : fighter.m_MyAbilities) {
            ++all;
            if (started[AbilityNumber(fighter, *ability)]) continue;
            ++asleep;
            fmt::print("  never started: {} of {}, on {}{}\n", NameOf(id), robot->m_prefabName,
                       ability->m_triggerOnOppSuccess ? "the other one's " : "", NameOf(ability->m_eTriggerType));
        }
    }
    fmt::print("  {} of {} abilities have started\n", all - asleep, all);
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
    fmt::print("  who does nothing is let stand for {:.1f} s at most (longest {:.1f})\n",
               mean([](auto& r) { return r.longestLull; }),
               std::ranges::max(reports, {}, &Report::longestLull).longestLull);
    fmt::print("  nothing happens for {:.0f}% of the time, {:.1f} s at a stretch (longest {:.1f})\n",
               100 * mean([](auto& r) { return r.still; }) / mean([](auto& r) { return r.seconds; }),
               mean([](auto& r) { return r.longestStill; }),
               std::ranges::max(reports, {}, &Report::longestStill).longestStill);
    fmt::print("  the player stands there without health for {:.1f} s (longest {:.1f})\n",
               mean([](auto& r) { return r.beaten; }), std::ranges::max(reports, {}, &Report::beaten).beaten);
    for (int side = 0; side < 2; ++side) {
        using T = ControlsScript::Tally;
        auto of = [&](int T::*member) { return mean([&](auto& r) { return r.tally[side].*member; }); };
        fmt::print(
            "  {}: blows {:.0f} (hasty {:.1f}), parries {:.1f}, charges {:.1f}, stopped {:.1f} of the other's; "
            "cards {:.1f} (guarded {:.1f}, missed {:.1f}), done {:.1f}; held {:.1f}, could answer {:.1f}, early "
            "{:.1f}, answered {:.1f}; pins {:.1f} "
            "(counted out {:.1f}), kicked out {:.1f}; health left {:.0f}%\n",
            side ? "opponent" : "player  ", of(&T::strikes), of(&T::broken), of(&T::parries), of(&T::charges),
            of(&T::stops), of(&T::cards), of(&T::guarded), of(&T::missed), of(&T::done), of(&T::held),
            of(&T::couldAnswer), of(&T::early), of(&T::answered), of(&T::pins), of(&T::countOuts), of(&T::kickOuts),
            100 * mean([&](auto& r) { return r.health[side]; }));
    }
}

void PrintFaults(const std::vector<Report>& reports) {
    RingFaults all;
    auto add = [](auto& to, const auto& from) { std::ranges::transform(to, from, to.begin(), std::plus()); };
    for (const Report& report : reports) {
        const RingFaults& one = report.faults;
        add(all.seenBlows, one.seenBlows), add(all.seenChained, one.seenChained), add(all.seenGrips, one.seenGrips);
        add(all.afterGuard, one.afterGuard), add(all.through, one.through);
        add(all.unguarded, one.unguarded), add(all.guardsSeen, one.guardsSeen), add(all.guardsAnswer, one.guardsAnswer),
            add(all.beatenFirst, one.beatenFirst);
        add(all.presses, one.presses), add(all.lost, one.lost);
        add(all.waited, one.waited), add(all.atGuard, one.atGuard);
        all.onlyOne += one.onlyOne;
    }
    auto print = [](const char* name, const auto& counts) {
        fmt::print("{:14}", name);
        for (std::size_t i = 0; i < counts.size(); ++i)
            if (counts[i]) fmt::print(" {}:{}", i, counts[i]);
        fmt::print("\n");
    };
    print("blows seen", all.seenBlows), print("chained", all.seenChained), print("grips", all.seenGrips);
    print("after guard", all.afterGuard), print("through", all.through), print("unguarded", all.unguarded);
    print("guards seen", all.guardsSeen), print("guards answer", all.guardsAnswer),
        print("beaten first", all.beatenFirst);
    print("presses", all.presses), print("lost", all.lost), print("waited", all.waited);
    fmt::print("of two at once only one counts: {}\n", all.onlyOne);
    int charges = std::accumulate(all.atGuard.begin(), all.atGuard.end(), 0);
    fmt::print("{} charges at a guard that stood:", charges);
    for (std::size_t i = 0; i < all.atGuard.size(); ++i)
        fmt::print(" {}% {}{}", 100 * all.atGuard[i] / std::max(charges, 1), ChargeEnds[i],
                   i + 1 < all.atGuard.size() ? "," : "\n");
}

// `stood`: how often a word stayed long enough for a player to follow it.
void PrintWords(const std::vector<Report>& reports) {
    WordCounts all{};
    for (const Report& report : reports)
        for (std::size_t i = 0; i < all.size(); ++i) {
            const WordCount& one = report.words[i];
            all[i].shown += one.shown, all[i].stood += one.stood, all[i].worked += one.worked;
            std::ranges::transform(all[i].faults, one.faults, all[i].faults.begin(), std::plus());
        }
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (!all[i].shown) continue;
        fmt::print("{:60.60} shown {:4}, stood {:4}, worked {:4}", Localize(RingWords[i].text), all[i].shown,
                   all[i].stood, all[i].worked);
        for (std::size_t fault = 0; fault < all[i].faults.size(); ++fault)
            if (all[i].faults[fault]) fmt::print("  {} {}", WordFaults[fault], all[i].faults[fault]);
        fmt::print("\n");
    }
}

Options Read(int count, char** arguments) {
    Options o;
    RingTuning& rules = RingTuning::Now();
    CommandLine line(count, arguments);
    line("--match", o.match), line("--player", o.player), line("--skill", o.skill), line("--sees", o.sees);
    line("--care", o.care), line("--charge", o.charge), line("--difficulty", o.difficulty), line("--level", o.level);
    line("--robots", o.robots), line("--answer", rules.answerShare), line("--jobs", o.jobs), line("--seed", o.seed);
    line("--only", o.only), line("--tell", o.isTold);
    line("--catalogue", o.isCatalogue), line("--fair", o.isFair);
    // Overrides rules, for example {"attentionHard": 0.8}.
    if (std::string tuned; line("--tune", tuned))
        if (auto read = ReadJson(tuned, rules); !read) fmt::print("{}\n", read.Error());
    line("FIGHTS", o.fights);
    line.End();
    return o;
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options options = Read(count, arguments);
    if (options.isFair) static OwnSettings settings;
    if (options.match == eMatchType::NONE) options.match = eMatchType::ELIMINATION;
    if (options.difficulty < 0) options.difficulty = 50;
    auto reports = PlayInJobs<Report>(options.fights, options.jobs, [&](int number) { return Play(options, number); });
    if (options.isCatalogue) PrintAbilities(reports);
    if (options.isFair) PrintFaults(reports), PrintWords(reports);
    Print(std::move(reports), options);
}
