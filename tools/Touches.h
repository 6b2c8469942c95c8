#pragma once
#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/render/Picture.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "fight/body/RobotBody.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"

// Checks that attacks count exactly when the picture shows a contact.
class Touches : public engine::Tracked {
public:
    struct Blow {
        std::string who, whom, fate = "stopped";
        CharacterState move{};
        float from = 0, at = 0;  // distance between the robots when the attack began, and when it should hit
        // Smallest distance from the fist to the other robot around the moment of the hit: as seen from the side, and
        // in three dimensions.
        float apart = 9, beside = 9;
        float hands = 9;        // for a guarded attack: height of the defender's higher hand above the chest
        bool isAnswer = false;  // the other robot was open when the attack began
        bool isPlayers = false;
        double began = 0, frames = 0;  // time of the first frame; frames from there until the hit
        double seen = -1;              // frames from the first visible movement of an arm until the hit
        std::string meets;             // what the other robot was doing when the attack began

        bool Counts() const { return fate == "hit" || fate == "guarded"; }
        bool IsFalseTouch() const {
            return !Counts() && fate != "stopped" && (fate == "dodged" ? beside : apart) < 0.05f;
        }
        bool IsFalseCount() const { return Counts() && beside < 9 && (apart > 0.06f || beside > 0.25f); }
        bool IsWrong() const { return IsFalseTouch() || IsFalseCount(); }
    };
    static inline std::vector<Blow> all;
    static inline std::vector<std::string> takenBack;
    static inline int unfelt = 0;  // hits after which the struck robot showed no reaction
    static inline int openings = 0, hopeless = 0;

    Touches() {
        AnimationController::OnStateChangeEvent.Add(this, &Touches::OnState);
        PanelGameNotificationEvents::OnOpenEvent.Add(this, [this](int side, float) { openings_.push_back({side}); });
    }
    ~Touches() {
        for (auto& [robot, now] : running_) End(now);
    }

    void Look() {
        if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return struck_.clear();
        for (auto& [robot, now] : running_)
            if (now.isOn) WatchArms(*robot, now), Measure(*robot, now), Picture(now);
        for (AnimationController* robot : std::exchange(struck_, {}))
            unfelt += !robot->IsInReaction() && !States::IsBeaten(robot->state);
        for (Opening& opening : openings_) Follow(opening);
        std::erase_if(openings_, [](const Opening& opening) { return opening.isOver; });
    }
    static inline std::string folder;  // for pictures of wrong contacts

    static void Print() {
        fmt::print("{:22}{:14}{:>6}{:>8}{:>9}{:>9}{:>9}\n", "blow", "fate", "times", "touch", "within10", "apart",
                   "frames");
        std::map<std::pair<std::string, std::string>, std::vector<const Blow*>> kinds;
        for (const Blow& blow : all) kinds[{std::string(NameOf(blow.move)), blow.fate}].push_back(&blow);
        for (auto& [kind, blows] : kinds) {
            auto share = [&](float most) {
                return 100.0 * double(std::ranges::count_if(blows, [=](auto* b) { return b->apart < most; })) /
                       double(blows.size());
            };
            auto middle = [&](auto of) {
                std::vector<double> values;
                for (auto* b : blows) values.push_back(double(of(*b)));
                std::ranges::sort(values);
                return values[values.size() / 2];
            };
            fmt::print("{:22}{:14}{:6}{:7.0f}%{:8.0f}%{:9.2f}{:9.0f}\n", kind.first, kind.second, blows.size(),
                       share(0.03f), share(0.1f), middle([](auto& b) { return b.apart; }),
                       middle([](auto& b) { return b.frames; }));
        }
        auto list = [](const char* title, auto test) {
            std::vector<const Blow*> found;
            for (const Blow& blow : all)
                if (test(blow)) found.push_back(&blow);
            fmt::print("{}: {} of {}\n", title, found.size(), all.size());
            for (std::size_t i = 0; i < std::min<std::size_t>(found.size(), 25); ++i) {
                const Blow& b = *found[i * found.size() / std::min<std::size_t>(found.size(), 25)];
                fmt::print("  {} {} {} {}: from {:.2f}, at {:.2f}, {:.0f} cm apart, {:.0f} deep, hands {:.2f}{}\n",
                           b.who, NameOf(b.move), b.whom, b.fate, b.from, b.at, b.apart * 100, b.beside * 100, b.hands,
                           b.isAnswer ? ", an answer" : "");
            }
        };
        PrintSeen();
        list("touches that don't count", [](auto& b) { return b.IsFalseTouch(); });
        list("counts without touch", [](auto& b) { return b.IsFalseCount(); });
        list("guarded with low hands", [&](auto& b) { return b.fate == "guarded" && b.hands < 0.05f; });
        list("answers out of reach", [&](auto& b) { return b.isAnswer && b.fate == "out of reach"; });
        fmt::print("counted, but not felt: {}\n", unfelt);
        fmt::print("blows taken back: {}\n", takenBack.size());
        for (std::size_t i = 0; i < std::min<std::size_t>(takenBack.size(), 10); ++i)
            fmt::print("  {}\n", takenBack[i]);
        fmt::print("OPEN! said {} times, {} without time or reach for an answer\n", openings, hopeless);
        fmt::print("answers: {}\n", std::ranges::count_if(all, &Blow::isAnswer));
    }

private:
    static void PrintSeen() {
        std::map<std::string, std::vector<double>> seen;
        for (const Blow& blow : all)
            if (!blow.isPlayers && blow.Counts() && blow.seen >= 0) seen[blow.meets].push_back(blow.seen);
        for (auto& [meets, frames] : seen) {
            std::ranges::sort(frames);
            fmt::print(
                "the opponent's blows at who is {:9} {:5}, seen for {:.0f} frames at least, {:.0f} in the middle, "
                "{} below 15\n",
                meets + ":", frames.size(), frames[0], frames[frames.size() / 2],
                std::ranges::count_if(frames, [](double f) { return f < 14.5; }));
        }
    }

    struct Now {
        Blow blow;
        std::unique_ptr<BodiesSeen> bodies;
        std::array<glm::vec3, 2> hands{};  // positions when the attack began
        double movesSince = 0;
        bool isOn = false, isDue = false;
        int looks = 0;
        bool isShown = false;
    };

    // A moment in which the robot of one side was open to attacks, and the screen said "OPEN!".
    struct Opening {
        int side;
        int frames = 0;
        bool isOver = false, isAnswerable = false;
        float distance = 0;
        CharacterState other{}, move{};
    };
    void Follow(Opening& opening) {
        const ZELTTagManager& teams = Fight::Current().teams;
        AnimationController& open = opening.side == 1 ? *teams.GetCurrentPlayer() : *teams.GetCurrentOpponent();
        AnimationController& other = *open.Opponent();
        if (opening.frames++ == 0)
            opening.distance = open.footing.dist_between, opening.other = other.state, opening.move = open.state;
        if (open.blows.IsStoppedByBlow()) return;
        if (!open.blows.IsOpen()) {
            opening.isOver = true;
            bool isAnswered = open.IsInAttackReaction();
            ++openings, hopeless += !opening.isAnswerable && !isAnswered;
            if (!opening.isAnswerable && !isAnswered)
                fmt::print("OPEN! in vain: {} at {:.2f} for {} frames after {}, the other one in {}\n",
                           open.m_CharacterDetailsRef->m_prefabName, opening.distance, opening.frames,
                           NameOf(opening.move), NameOf(opening.other));
            return;
        }
        const AnimationInfo& own = *open.Info(open.state);
        float left =
            (own.animOverFrameTime - open.myMoveSet->GetCurrentAnimationTime()) / open.mechanimanimState->speed;
        const AnimationInfo& jab = *other.Info(CharacterState::LeftPunch);
        bool mayAct = other.bIsReadyToAct || other.blows.MayFlowOn();
        bool isInReach =
            open.footing.dist_between < other.robotCategory->GetMove(jab.state)->hit.distance + 1.5f + 0.4f;
        if (opening.frames >= 18 && mayAct && isInReach && jab.hitFrameTime / jab.animSpeed < left)
            opening.isAnswerable = true;
    }
    std::vector<Opening> openings_;
    std::vector<AnimationController*> struck_;  // robots that were hit in this frame, or guarded a hit

    static void Picture(Now& now) {
        if (folder.empty() || now.isShown || now.looks < 8 || !now.blow.IsWrong()) return;
        now.isShown = true;
        static int count = 0;
        if (++count > 60) return;
        Window::DrawFrame(), Window::DrawFrame();
        std::string fate = now.blow.fate.substr(0, now.blow.fate.find_first_of(" :"));
        auto written = Window::Capture().Resized(640, 360).Write(fmt::format(
            "{}/{}_{:02}_{}_{}_{}.png", folder, fate, count, now.blow.who, NameOf(now.blow.move), now.blow.whom));
        if (!written) std::puts(written.Error().c_str());
    }

    void OnState(AnimationController* fighter, CharacterState, CharacterState now) {
        AnimationController* other = fighter->Opponent().Get();
        if (!other || GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
        bool isBlowOnHim = States::IsOffensive(other->blows.BlowState()) && running_[other].isOn;
        if (isBlowOnHim && (States::IsAttackReaction(now) || States::IsBlockReaction(now))) {
            struck_.push_back(fighter);
            Now& his = running_[other];
            his.blow.fate = States::IsBlockReaction(now) ? "guarded" : "hit";
            his.blow.at = fighter->footing.dist_between;
            if (States::IsBlockReaction(now)) his.blow.hands = -9;
        }
        Now& mine = running_[fighter];
        bool isTakenBack = mine.isOn && !mine.isDue && mine.blow.fate == "stopped" && !States::IsReaction(now) &&
                           !States::IsBeaten(now) && !States::IsStaged(now);
        if (isTakenBack)
            takenBack.push_back(fmt::format("{} {} > {}", mine.blow.who, NameOf(mine.blow.move), NameOf(now)));
        End(mine);
        if (!States::IsOffensive(now)) return;
        mine.blow = {};
        mine.blow.who = fighter->m_CharacterDetailsRef->m_prefabName,
        mine.blow.whom = other->m_CharacterDetailsRef->m_prefabName;
        mine.blow.move = now, mine.blow.from = fighter->footing.dist_between,
        mine.blow.isAnswer = other->blows.IsOpen();
        mine.blow.isPlayers = fighter->IsUserRobot(), mine.blow.began = Time::Now();
        mine.hands = HandsOf(*fighter), mine.movesSince = 0, mine.blow.meets = Doing(*other);
        mine.isOn = true, mine.isDue = false, mine.looks = 0, mine.isShown = false;
    }

    static std::string Doing(const AnimationController& fighter) {
        return fighter.blows.IsOpen()         ? "open"
               : fighter.MayBegin()           ? "free"
               : fighter.IsInOffense()        ? "own blow"
               : fighter.IsInAttackReaction() ? "reeling"
               : fighter.IsInBlockReaction()  ? "guarded"
                                              : "busy";
    }
    static std::array<glm::vec3, 2> HandsOf(const AnimationController& fighter) {
        auto* body = fighter.Get<RobotBody>();
        auto at = [&](int joint) { return body->Joint(joint)->transform.Position(); };
        return {at(RobotSkeleton::LHand), at(RobotSkeleton::RHand)};
    }
    // Notes when a hand has moved by a twentieth of the robot's height, because the attack becomes visible then.
    static void WatchArms(const AnimationController& fighter, Now& now) {
        if (now.isDue || now.movesSince > 0) return;
        auto hands = HandsOf(fighter);
        float least = 0.05f * fighter.Get<RobotBody>()->Look().height;
        for (std::size_t i : {0u, 1u})
            if (glm::distance(hands[i], now.hands[i]) > least) now.movesSince = Time::Now();
    }

    static float Hands(const AnimationController& fighter) {
        auto* body = fighter.Get<RobotBody>();
        auto at = [&](int joint) { return body->Joint(joint)->transform.Position().y; };
        return std::max(at(RobotSkeleton::LHand), at(RobotSkeleton::RHand)) - at(RobotSkeleton::Spine2);
    }

    static void End(Now& now) {
        if (std::exchange(now.isOn, false) && (now.isDue || now.blow.fate != "stopped")) all.push_back(now.blow);
        now.bodies.reset();
    }

    void Measure(AnimationController& fighter, Now& now) {
        float since = fighter.myMoveSet->GetCurrentAnimationTime() - fighter.HitFrameTime();
        if (since < -0.02f || since > 0.15f) return;
        AnimationController& other = *fighter.Opponent();
        if (!now.isDue && since >= 0) {
            now.isDue = true;
            now.blow.frames = (Time::Now() - now.blow.began) * 60;
            if (now.movesSince > 0) now.blow.seen = (Time::Now() - now.movesSince) * 60;
            if (now.blow.fate == "stopped") {
                now.blow.at = fighter.footing.dist_between;
                now.blow.fate = !fighter.footing.IsOpponentInRange(now.blow.move) ? "out of reach"
                                : other.IsInDodge()                               ? "dodged"
                                : other.IsDown()                                  ? "down"
                                                 : "no notice: " + std::string(NameOf(other.state));
            }
        }
        auto *own = fighter.Get<RobotBody>(), *his = other.Get<RobotBody>();
        if (!now.bodies) now.bodies = std::make_unique<BodiesSeen>(*own, his, 0.07f);
        else now.bodies->Refresh();
        float way = fighter.transform().Forward().x;
        auto x = [&](int joint) { return own->Joint(joint)->transform.Position().x * way; };
        auto hand = x(RobotSkeleton::LHand) > x(RobotSkeleton::RHand) ? BodiesSeen::LeftHand : BodiesSeen::RightHand;
        bool isCounted = now.blow.fate == "hit" || now.blow.fate == "guarded";
        if (now.blow.fate == "guarded" && now.looks < 8) now.blow.hands = std::max(now.blow.hands, Hands(other));
        if (now.looks++ % 2 || (isCounted && now.looks > 8)) return;
        for (auto part : {BodiesSeen::Trunk, BodiesSeen::Head, BodiesSeen::Limb}) {
            if (part == BodiesSeen::Limb && !isCounted && !other.IsInBlock()) continue;
            if (now.blow.apart > 0) now.blow.apart = std::min(now.blow.apart, now.bodies->Apart(hand, part, {1, 1, 0}));
            if (isCounted || other.IsInDodge())
                now.blow.beside = std::min(now.blow.beside, now.bodies->Apart(hand, part));
        }
    }

    std::map<AnimationController*, Now> running_;
};
