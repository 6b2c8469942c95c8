// Breeds short programs of keys that win without looking at the fight, and prints the simplest of those that win most.
// A program is a list of keys, each with the frames for which it is held and the frames until the next one:
// "K 0/24; L 30/0". It may heed a single word on the screen: "K 0/24; L 30/0 | open: K 0".
//   hunter hunt [FILE]: breeds one program for each kind of fight, difficulty and strength, with and without a word.
//               Begins with the programs of the file
//   hunter show PROGRAM: how often this program wins
//   hunter rank FILE: the same for all programs of a file, one in each line: "MELEE<TAB>BLOCK 60/0; TAP 0/24"
//   hunter people: how often random keys and simulated people win
//   hunter tell PROGRAM: writes down all moves of the fights, 200 or as many as --fights says
// Options: [--kinds usual,ELIMINATION,SUBMISSION,MELEE,LADDER] [--difficulties 25,50,75,90] [--words 0,1]
//          [--strong 1,1.5]: health and damage of the opponent [--generations 24] [--fights 200] [--seed n] [--jobs 3]
#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <sstream>
#include <string>
#include <vector>

#include "CommandLine.h"
#include "Jobs.h"
#include "WordHands.h"
#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"

using enum ANALOG_STATE;
using Notice = PanelGameNotificationEvents;

struct Key {
    const char* name;
    FightControls controls;
    eButton ring;
    bool isHeld;
};
static const Key UsualKeys[] = {{"J", {.light = true}},
                                {"left+J", {.stick = LEFT, .light = true}},
                                {"right+J", {.stick = RIGHT, .light = true}},
                                {"up+J", {.stick = UP, .light = true}},
                                {"down+J", {.stick = DOWN, .light = true}},
                                {"K", {.heavy = true}},
                                {"left+K", {.stick = LEFT, .heavy = true}},
                                {"right+K", {.stick = RIGHT, .heavy = true}},
                                {"up+K", {.stick = UP, .heavy = true}},
                                {"down+K", {.stick = DOWN, .heavy = true}},
                                {"Space", {.special = true}},
                                {"L", {.block = true}, eButton::MAX, true},
                                {"back", {.stick = LEFT}, eButton::MAX, true},
                                {"leap", {.stick = LEFT, .dash = true}},
                                {"rest", {}, eButton::MAX, true}};
static const Key RingKeys[] = {{"TAP", {}, eButton::TAP},           {"RIGHT_SWIPE", {}, eButton::RIGHT_SWIPE},
                               {"CHARGE", {}, eButton::CHARGE},     {"MOVE_3", {}, eButton::MOVE_3},
                               {"MOVE_2", {}, eButton::MOVE_2},     {"MOVE_1", {}, eButton::MOVE_1},
                               {"TAUNT", {}, eButton::TAUNT},       {"DASH_BACK", {}, eButton::DASH_BACK},
                               {"BLOCK", {}, eButton::BLOCK, true}, {"rest", {}, eButton::MAX, true}};
static const char* Words[] = {"", "open", "danger", "youopen", "advice", "jumps", "held"};
enum { NoWord, Open, Danger, YouOpen, Advice, Jumps, Held, WordCount };

struct Step {
    int key = 0, hold = 0, pause = 0;  // hold and pause in frames
    bool operator==(const Step&) const = default;
};
struct Program {
    std::vector<Step> steps;
    int word = 0, wordKey = 0, wordHold = 0;
    bool operator==(const Program&) const = default;
};

struct Cell {
    std::string kind = "usual";
    int difficulty = 50;
    float strong = 1;
    bool IsRing() const { return kind != "usual"; }
};

static std::span<const Key> KeysOf(bool isRing) {
    return isRing ? std::span<const Key>(RingKeys) : std::span<const Key>(UsualKeys);
}

static std::string NameOfProgram(const Program& p, bool isRing) {
    auto keys = KeysOf(isRing);
    std::string text;
    for (const Step& s : p.steps)
        text += fmt::format("{}{} {}/{}", text.empty() ? "" : "; ", keys[s.key].name, s.hold, s.pause);
    if (p.word) text += fmt::format(" | {}: {} {}", Words[p.word], keys[p.wordKey].name, p.wordHold);
    return text;
}
static Program ReadProgram(std::string text, bool isRing) {
    auto keys = KeysOf(isRing);
    auto keyOf = [&](const std::string& name) {
        for (std::size_t i = 0; i < keys.size(); ++i)
            if (name == keys[i].name) return int(i);
        fmt::print("no key {}\n", name), std::exit(1);
    };
    Program p;
    if (std::size_t at = text.find(" | "); at != text.npos) {
        std::istringstream in(text.substr(at + 3));
        std::string word, key;
        in >> word >> key >> p.wordHold;
        for (int i = 1; i < WordCount; ++i)
            if (word == std::string(Words[i]) + ":") p.word = i;
        p.wordKey = keyOf(key), text = text.substr(0, at);
    }
    for (const std::string& one : engine::Split(text, ';')) {
        std::istringstream in(one);
        std::string key;
        char slash;
        Step s;
        in >> key >> s.hold >> slash >> s.pause;
        s.key = keyOf(key), p.steps.push_back(s);
    }
    return p;
}

constexpr float Wavering = 0.2f;  // share by which a person's timing varies

class Eyes : public engine::Tracked {
public:
    Eyes(int word, engine::Random& chance) : word_(word), chance_(chance) {
        if (word == NoWord) return;
        Notice::OnOpenEvent.Add(this, [this](int side, float) { Read(side == 2 ? Open : YouOpen); });
        Notice::OnWordEvent.Add(this, [this](int side, const std::string&, bool isDanger) {
            if (side == 2 && isDanger) Read(Danger);
        });
        Notice::OnAdviceEvent.Add(this, [this](int side, const std::string& word, float) {
            if (side == 2) Read(word.find("OPEN!") != word.npos ? Open : Advice);
        });
        Notice::OnAlarmEvent.Add(this, [this](int side, const std::string&) {
            if (side == 2) Read(Jumps);
        });
    }
    void Read(int word) {
        if (word == word_ && readIn_ < 0 && chance_.Chance(0.9f)) readIn_ = chance_.Range(18, 31);
    }
    bool HasRead() { return readIn_ >= 0 && readIn_-- == 0; }

private:
    int word_, readIn_ = -1;
    engine::Random& chance_;
};

class Fingers {
public:
    Fingers(const Program& p, unsigned seed) : p_(p), chance_(seed), eyes_(p.word, chance_) {}
    // The key that goes down in this frame, or -1; `held` is the one that is held.
    int Next(int& held) {
        int down = -1;
        if (eyes_.HasRead()) {
            wasHeld_ = false, down = held_ = p_.wordKey, holdLeft_ = Wavers(p_.wordHold), pauseLeft_ = 12;
        } else if (holdLeft_ > 0) {
            --holdLeft_;
        } else if (pauseLeft_ > 0) {
            --pauseLeft_;
        } else {
            const Step& s = p_.steps[at_++ % p_.steps.size()];
            bool goesOn = s.hold > 0 && s.key == held_ && wasHeld_;
            down = goesOn ? -1 : s.key, held_ = s.key, wasHeld_ = s.hold > 0 && s.pause == 0;
            holdLeft_ = Wavers(s.hold), pauseLeft_ = Wavers(s.pause);
        }
        held = holdLeft_ > 0 || down >= 0 ? held_ : -1;
        return down;
    }
    bool Chance(float share) { return chance_.Chance(share); }
    void SeeHold(bool isAsked) {
        if (isAsked && !wasAsked_) eyes_.Read(Held);
        wasAsked_ = isAsked;
    }

private:
    int Wavers(int frames) {
        return std::max(0, int(std::lround(float(frames) * chance_.Range(1 - Wavering, 1 + Wavering))));
    }
    const Program& p_;
    engine::Random chance_;
    Eyes eyes_;
    std::size_t at_ = 0;
    int held_ = -1, holdLeft_ = 0, pauseLeft_ = 0;
    bool wasAsked_ = false, wasHeld_ = false;
};

struct Result {
    bool won = false;
    float lead = 0, seconds = 0;
    bool ended = true;
};

static bool tells = false;
enum class Who { Program, Random, Half, Good, Poor, Words, Plain, PlainWords, Stepper, WordStepper };

static Result PlayUsual(const Cell& c, const Program& p, unsigned seed, Who who) {
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = c.difficulty, setup.aiSeed = seed * 2, setup.playerLevel = 10;
    auto fingers = std::make_shared<Fingers>(p, seed);
    auto keys = KeysOf(false);
    HeadlessFight::Hands hands = [fingers, keys](AnimationController& me) {
        FightControls now;
        bool isFar = me.footing.IsOutOfRange() || me.footing.IsFarRange();
        now.tap = fingers->Chance(0.1f);
        if (isFar) {
            now.stick = RIGHT;
            return now;
        }
        int held, down = fingers->Next(held);
        if (down >= 0) now = keys[std::size_t(down)].controls;
        else if (held >= 0 && keys[std::size_t(held)].isHeld) now = keys[std::size_t(held)].controls;
        else if (!me.footing.IsCloseRange()) now.stick = RIGHT;
        now.tap = fingers->Chance(0.1f);
        return now;
    };
    if (who != Who::Program)
        hands = who == Who::Random ? FightHands::Random(seed)
                                   : FightHands::Human(seed, who == Who::Half   ? 0.5f
                                                             : who == Who::Poor ? 0.1f
                                                                                : 0.9f);
    if (who == Who::Words || who == Who::PlainWords || who == Who::WordStepper) {
        auto words = std::make_shared<WordHands>(seed, 0.9f, WordHands::Way::Fights);
        hands = [words](AnimationController& me) { return (*words)(me); };
    }
    if (who == Who::Plain || who == Who::Stepper) hands = FightHands::Human(seed, 0.5f);
    if (who == Who::Stepper || who == Who::WordStepper)  // a person who often steps back between attacks
        hands = [hands, chance = std::make_shared<engine::Random>(seed), left = 0](AnimationController& me) mutable {
            FightControls now = hands(me);
            bool isFree = !now.light && !now.heavy && !now.block && !now.special && now.stick == NULL_ && !now.dash;
            if (left <= 0 && isFree && chance->Chance(0.05f)) left = chance->Range(10, 40);
            if (--left > 0 && isFree) now.stick = LEFT;
            return now;
        };
    if (who == Who::Plain || who == Who::PlainWords)  // a person who only knows two attacks
        hands = [hands](AnimationController& me) {
            FightControls now = hands(me);
            if (now.light || now.heavy) now.stick = NULL_;
            return now;
        };
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot(600 * c.strong, 20 * c.strong)}, setup, hands);
    struct Teller : engine::Tracked {
    } teller;
    if (tells)
        AnimationController::OnStateChangeEvent.Add(&teller, [](AnimationController* who, CharacterState,
                                                                CharacterState now) {
            if (now == CharacterState::Stance || now == CharacterState::Forward) return;
            fmt::print("{:6.2f} {} {:40} {:3.0f}%\n", Time::Now(), who->IsUserRobot() ? "player  " : "        opponent",
                       NameOf(now), 100 * who->FactorHealth());
        });
    Result r;
    r.ended = fight.Run(600);
    r.won = r.ended && fight.PlayerWon(), r.seconds = fight.Seconds();
    const AnimationController& me = *Fight::Current().teams.GetActivePlayerControlScript();
    r.lead = me.FactorHealth() - me.Opponent()->FactorHealth();
    return r;
}

static Result PlayRing(const Cell& c, const Program& p, unsigned seed, Who who) {
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.matchType = ParseEnum(c.kind, eMatchType::MELEE), setup.aiDifficulty = c.difficulty, setup.playerLevel = 10;
    HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot(600 * c.strong, 20 * c.strong)}, setup,
                        FightHands::Nothing());
    Fingers fingers(p, seed);
    Result r;
    bool isBlocking = false;
    auto keys = KeysOf(true);
    fight.onStep = [&] {
        RingMatch* match = RingMatch::Current();
        if (!match || match->IsDecided()) return;
        ControlsScript& own = match->Player();
        if (!own.Get<RingHands>() && who != Who::Random) {
            RingHands::Person person = RingHands::OfSkill(who == Who::Good ? 0.9f : who == Who::Poor ? 0.1f : 0.5f);
            person.fights = who != Who::Program;
            own.Object().Add<RingHands>(person, seed);
        }
        if (who == Who::Random && !own.Get<BlindHands>())
            own.Object().Add<BlindHands>(std::vector<eButton>(), 24, seed);
        r.lead = own.Health() - match->Opponent().Health();
        if (tells) {
            static std::string last;
            std::string now = fmt::format("{:10} {:10}", NameOf(own.Role()), NameOf(match->Opponent().Role()));
            if (std::exchange(last, now) != now) {
                auto move = [](const ControlsScript& one) {
                    return one.Role() == eRingRole::Striking || one.Role() == eRingRole::Gripping ? one.Playing().m_key
                                                                                                  : std::string();
                };
                fmt::print("{:6.2f} {:10} {:10} {:3.0f}%   {:10} {:10} {:3.0f}%\n", Time::Now(), NameOf(own.Role()),
                           move(own), 100 * own.Health(), NameOf(match->Opponent().Role()), move(match->Opponent()),
                           100 * match->Opponent().Health());
            }
        }
        if (who != Who::Program || Time::Delta() <= 0 || match->Exchange().Game()) return;
        if (fingers.Chance(0.15f)) {
            match->Exchange().Tap();
            if (QTEventManager::IsActive()) QTEventManager::Instance().ReceiveInputs(eGestureEventTypes::Tap);
        }
        fingers.SeeHold(match->Exchange().IsAsking() && match->Exchange().Held() == &own);
        int held, down = fingers.Next(held);
        bool blocks = held >= 0 && keys[std::size_t(held)].ring == eButton::BLOCK;
        if (isBlocking && (!blocks || down >= 0)) own.Release(eButton::BLOCK), isBlocking = false;
        if (down >= 0 && keys[std::size_t(down)].ring != eButton::MAX) {
            own.Press(keys[std::size_t(down)].ring);
            isBlocking = keys[std::size_t(down)].ring == eButton::BLOCK;
        }
    };
    r.ended = fight.Run(600);
    r.won = r.ended && fight.PlayerWon(), r.seconds = fight.Seconds();
    return r;
}

static Result Play(const Cell& c, const Program& p, unsigned seed, Who who = Who::Program) {
    return c.IsRing() ? PlayRing(c, p, seed, who) : PlayUsual(c, p, seed, who);
}

struct Kin {
    Program p;
    int fights = 0, won = 0;
    float lead = 0;
    double Worth() const {  // few fights prove little; short programs are better
        double wins = (won + 0.3) / (fights + 1.5), led = double(lead) / std::max(fights, 1);
        return wins + 0.4 * led - 0.01 * double(p.steps.size()) - 0.01 * (p.word != NoWord);
    }
};

class Breeder {
public:
    Breeder(const Cell& c, bool hasWord, unsigned seed) : c_(c), hasWord_(hasWord), seed_(seed), chance_(seed) {}

    std::vector<Program> known;
    std::vector<Kin> Hunt(int generations) {
        std::vector<Kin> all;
        for (const Program& p : known) all.push_back({p});
        while (all.size() < 180) all.push_back({New()});
        for (int g = 0; g < generations; ++g) {
            for (Kin& one : all) Try(one, one.fights == 0 ? 4 : one.fights < 40 ? 4 : 2);
            std::ranges::sort(all, std::greater(), &Kin::Worth);
            if (g + 1 == generations) break;
            all.resize(16);
            std::vector<Kin> next = all;
            while (next.size() < 64) {
                Program child = chance_.Chance(0.1f) ? New() : Change(Parent(all), Parent(all));
                if (std::ranges::none_of(next, [&](const Kin& k) { return k.p == child; })) next.push_back({child});
            }
            all = std::move(next);
        }
        all.resize(6);
        for (Kin& one : all) one.fights = one.won = 0, one.lead = 0, Try(one, 50);
        std::ranges::sort(all, std::greater(), &Kin::Worth);
        all.resize(1);
        Simplify(all[0]);
        return all;
    }
    void Try(Kin& one, int fights) {
        for (int i = 0; i < fights; ++i) {
            Result r = Play(c_, one.p, seed_ * 7919 + unsigned(++number_));
            one.won += r.won, one.lead += r.lead, ++one.fights;
        }
    }

private:
    int Frames(int most) {  // 0 in a quarter of all cases
        return chance_.Chance(0.25f) ? 0 : 3 * int(chance_.Range(1, most / 3 + 1));
    }
    Step NewStep() {
        auto keys = KeysOf(c_.IsRing());
        Step s{int(chance_.Range(0, int(keys.size())))};
        if (chance_.Chance(0.2f)) s.key = c_.IsRing() ? 8 : 11;  // a guard
        Tidy(s, true);
        return s;
    }
    void Tidy(Step& s, bool isNew) {
        bool isHeld = KeysOf(c_.IsRing())[std::size_t(s.key)].isHeld;
        if (isNew) s.hold = isHeld ? 3 + Frames(90) : 0, s.pause = isHeld ? (chance_.Chance(0.2f) ? 6 : 0) : Frames(60);
        if (!isHeld) s.hold = 0, s.pause = std::max(s.pause, 3);
        else s.hold = std::clamp(s.hold, 3, 150);
    }
    Program New() {
        Program p;
        for (int i = chance_.Range(1, 6); i > 0; --i) p.steps.push_back(NewStep());
        if (hasWord_) Word(p);
        return p;
    }
    void Word(Program& p) {
        p.word = c_.IsRing() ? std::array{Open, Danger, YouOpen, Held}[std::size_t(chance_.Range(0, 4))]
                             : chance_.Range(1, int(Held));
        auto keys = KeysOf(c_.IsRing());
        p.wordKey = chance_.Range(0, int(keys.size()));
        p.wordHold = keys[std::size_t(p.wordKey)].isHeld ? 3 * chance_.Range(3, 25) : 0;
    }
    const Program& Parent(const std::vector<Kin>& all) {
        return all[std::size_t(std::min(chance_.Range(0, int(all.size())), chance_.Range(0, int(all.size()))))].p;
    }
    Program Change(const Program& a, const Program& b) {
        Program p = a;
        if (chance_.Chance(0.3f)) {
            std::size_t cut = std::size_t(chance_.Range(0, int(a.steps.size()) + 1));
            p.steps.resize(cut);
            for (std::size_t i = std::min(cut, b.steps.size()); i < b.steps.size(); ++i) p.steps.push_back(b.steps[i]);
            if (p.steps.empty()) p.steps = a.steps;
        }
        for (int n = chance_.Range(1, 4); n > 0; --n) {
            std::size_t at = std::size_t(chance_.Range(0, int(p.steps.size())));
            Step& s = p.steps[at];
            switch (chance_.Range(0, 8)) {
                case 0:
                    s = NewStep();
                    break;
                case 1:
                    p.steps.insert(p.steps.begin() + long(at), NewStep());
                    break;
                case 2:
                    if (p.steps.size() > 1) p.steps.erase(p.steps.begin() + long(at));
                    break;
                case 3:
                    p.steps.insert(p.steps.begin() + long(at), Step(s));
                    break;
                case 4:
                    if (hasWord_) {
                        Word(p);
                        break;
                    }
                    [[fallthrough]];
                default: {
                    int by = 3 * chance_.Range(-6, 7);
                    (s.hold > 0 ? s.hold : s.pause) = std::max(0, (s.hold > 0 ? s.hold : s.pause) + by);
                    Tidy(s, false);
                }
            }
        }
        if (p.steps.size() > 10) p.steps.resize(10);
        return p;
    }
    // Removes each step without which the program wins about as often.
    void Simplify(Kin& best) {
        std::vector<Step>& steps = best.p.steps;
        for (std::size_t i = 1; i < steps.size();)
            if (steps[i].key == steps[i - 1].key && steps[i].hold > 0 && steps[i - 1].hold > 0 && !steps[i - 1].pause)
                steps[i - 1].hold += steps[i].hold, steps[i - 1].pause = steps[i].pause,
                                                              steps.erase(steps.begin() + long(i));
            else ++i;
        best.fights = best.won = 0, best.lead = 0, Try(best, 80);
        for (bool isBetter = true; isBetter;) {
            isBetter = false;
            std::vector<Program> simpler;
            if (best.p.word)
                simpler.push_back(best.p), simpler.back().word = simpler.back().wordKey = simpler.back().wordHold = 0;
            for (std::size_t i = 0; best.p.steps.size() > 1 && i < best.p.steps.size(); ++i)
                for (int keepsTime = 0; keepsTime < 2; ++keepsTime) {
                    Program p = best.p;
                    Step gone = p.steps[i];
                    p.steps.erase(p.steps.begin() + long(i));
                    Step& before = p.steps[(i + p.steps.size() - 1) % p.steps.size()];
                    if (keepsTime) (before.hold > 0 ? before.hold : before.pause) += gone.hold + gone.pause;
                    simpler.push_back(p);
                }
            for (const Program& p : simpler) {
                Kin one{p};
                Try(one, 20);
                if (one.won < 20 * (double(best.won) / best.fights) - 3) continue;
                Try(one, 60);
                if (double(one.won) / one.fights < double(best.won) / best.fights - 0.03) continue;
                best = one, isBetter = true;
                break;
            }
        }
    }

    Cell c_;
    bool hasWord_;
    unsigned seed_;
    engine::Random chance_;
    int number_ = 0;
};

struct Options {
    std::vector<std::string> kinds = {"usual", "ELIMINATION", "SUBMISSION", "MELEE", "LADDER"};
    std::vector<int> difficulties = {25, 50, 75, 90}, words = {0, 1};
    std::vector<float> strong = {1, 1.5f};
    int generations = 24, seed = 1, jobs = 3, fights = 200;
};

struct Text {
    char text[400];
    int won;
    int order;
};

static std::string Line(const Options& o, const std::string& kind, const Program& p, Who who) {
    std::string line;
    for (float strong : o.strong) {
        for (int difficulty : o.difficulties) {
            int won = 0, unended = 0;
            for (int i = 0; i < o.fights; ++i) {
                Result r = Play({kind, difficulty, strong}, p, 900001u + unsigned(o.seed * 1000 + i), who);
                won += r.won, unended += !r.ended;
            }
            line += fmt::format("{:4.0f}{}", 100.0 * won / o.fights, unended ? fmt::format("({}!)", unended) : "");
        }
        line += "  |";
    }
    return line;
}

static void PrintLines(const Options& o, const std::string& kind, const std::vector<std::pair<std::string, Who>>& all) {
    auto texts = PlayInJobs<Text>(int(all.size()), o.jobs, [&](int n) {
        auto& [text, who] = all[std::size_t(n)];
        Program p = who == Who::Program ? ReadProgram(text, kind != "usual") : Program{{Step{}}};
        Text out{.order = n};
        std::snprintf(out.text, sizeof(out.text), "%-12s%s %s", kind.c_str(), Line(o, kind, p, who).c_str(),
                      text.c_str());
        return out;
    });
    std::ranges::sort(texts, {}, &Text::order);
    for (const Text& one : texts) fmt::print("{}\n", one.text);
    std::fflush(stdout);
}

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    Options o;
    std::string what, text;
    CommandLine line(count, arguments);
    line("--kinds", o.kinds), line("--difficulties", o.difficulties), line("--words", o.words);
    line("--strong", o.strong), line("--generations", o.generations), line("--seed", o.seed);
    line("--jobs", o.jobs), line("--fights", o.fights), line("people|show|tell|rank|hunt", what), line("TEXT", text);
    line.End();
    if (what == "people")
        for (auto& kind : o.kinds)
            PrintLines(o, kind,
                       kind != "usual"
                           ? std::vector<std::pair<std::string, Who>>{{"random", Who::Random},
                                                                      {"skill 0.5", Who::Half},
                                                                      {"skill 0.9", Who::Good}}
                           : std::vector<std::pair<std::string, Who>>{{"random", Who::Random},
                                                                      {"skill 0.5", Who::Half},
                                                                      {"skill 0.9", Who::Good},
                                                                      {"words", Who::Words},
                                                                      {"steps back, 0.5", Who::Stepper},
                                                                      {"steps back, words", Who::WordStepper},
                                                                      {"skill 0.1", Who::Poor},
                                                                      {"J and K, 0.5", Who::Plain},
                                                                      {"J and K, words", Who::PlainWords}});
    if (what == "show")
        for (auto& kind : o.kinds) PrintLines(o, kind, {{text, Who::Program}});
    if (what == "tell") {
        tells = true;
        static const std::map<std::string, Who> people{{"random", Who::Random},
                                                       {"0.5", Who::Half},
                                                       {"0.9", Who::Good},
                                                       {"0.1", Who::Poor},
                                                       {"words", Who::Words},
                                                       {"plain", Who::Plain},
                                                       {"plainwords", Who::PlainWords}};
        for (int i = 0; i < o.fights; ++i) {
            fmt::print("# fight {} {}\n", o.seed + i, text);
            Cell c{o.kinds[0], o.difficulties[0], o.strong[0]};
            Result r = people.contains(text) ? Play(c, Program{{Step{}}}, unsigned(o.seed + i), people.at(text))
                                             : Play(c, ReadProgram(text, o.kinds[0] != "usual"), unsigned(o.seed + i));
            fmt::print("# {} after {:.1f} s\n", r.won ? "won" : "lost", r.seconds);
        }
    }
    if (what == "rank") {  // lines "kind<TAB>program"
        std::ifstream in(text);
        std::map<std::string, std::vector<std::pair<std::string, Who>>> all;
        for (std::string line; std::getline(in, line);) {
            std::size_t tab = line.find('\t');
            if (tab != line.npos) all[line.substr(0, tab)].push_back({line.substr(tab + 1), Who::Program});
        }
        for (auto& kind : o.kinds)
            if (all.contains(kind)) PrintLines(o, kind, all[kind]);
    }
    if (what != "hunt") return 0;
    struct Task {
        Cell cell;
        bool hasWord;
    };
    std::vector<Task> tasks;
    for (auto& kind : o.kinds)
        for (float strong : o.strong)
            for (int difficulty : o.difficulties)
                for (int word : o.words) tasks.push_back({{kind, difficulty, strong}, word != 0});
    PlayInJobs<Text>(int(tasks.size()), o.jobs, [&](int n) {
        const Task& t = tasks[std::size_t(n)];
        Breeder breeder(t.cell, t.hasWord, unsigned(o.seed * 1009 + n));
        std::ifstream in(text);
        for (std::string line; std::getline(in, line);)
            if (std::size_t tab = line.find('\t'); tab != line.npos && line.substr(0, tab) == t.cell.kind)
                breeder.known.push_back(ReadProgram(line.substr(tab + 1), t.cell.IsRing()));
        Kin best = breeder.Hunt(o.generations)[0];
        fmt::print("{}\t{}\t{}\t{:.0f}\t{}\n", t.cell.kind, t.cell.difficulty, t.cell.strong,
                   100.0 * best.won / best.fights, NameOfProgram(best.p, t.cell.IsRing()));
        std::fflush(stdout);
        return Text{};
    });
}
