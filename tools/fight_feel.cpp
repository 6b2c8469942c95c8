// Plays fights with drawn robots, and measures frame by frame what a player feels in them.
//   fight_feel [fights] [--difficulty 0..100] [--seed n] [--robots a,b,..] [--passive]: the player does nothing
//              [--touches]: instead, checks whether attacks count exactly when a contact can be seen, and whether
//              openings can be answered; [--pictures folder]: with pictures of the wrong contacts
// Frames are sixtieths of a second.
#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <deque>
#include <glm/geometric.hpp>
#include <list>
#include <map>

#include "CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/InitBaseGame.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharMasterCollection.h"

#include "Touches.h"

namespace {

using S = RobotSkeleton;
constexpr int WatchedJoints[] = {S::Pelvis, S::Head, S::LHand, S::RHand, S::LFoot, S::RFoot};

float Middle(std::vector<float> values) {
    if (values.empty()) return 0;
    std::ranges::sort(values);
    return values[values.size() / 2];
}

struct Findings {
    std::vector<float> riseFrames;  // frames from lying to standing
    // After a hit: frames in which the attacker stands still, and metres that the victim has slid by the ninth frame
    // after the hit stop.
    std::map<CharacterState, std::vector<float>> still, slide;
    // gap: metres from the fist to the other robot. behind: how far the fist is past the middle of the other robot's
    // trunk. lead: frames by which the attacker can act before the victim.
    std::map<CharacterState, std::vector<float>> gap, behind, lead;
    // For each hit, 1 if the attacker could reach the victim when it was able to act again, otherwise 0.
    std::map<CharacterState, std::vector<float>> nextInReach;
    int jumps = 0, frames = 0;
    std::map<std::string, int> jumpsOf;
    // Number of presses that came up to 8 frames too early, and how many of them had no effect.
    std::map<std::string, std::pair<int, int>> presses;
    std::vector<float> fallFrames;  // frames for which the beaten robot of the player can be seen falling
    std::vector<float> ordinarySize, specialSize;
    std::vector<float> tornGap;
    float slipped = 0, walked = 0;
    int idle = 0, watched = 0;
    std::vector<float> guardAfter;
    std::vector<float> startSeconds;
};

struct Moment {
    std::vector<glm::vec3> joints;
    glm::vec3 left, right, root;
    float leftLow, rightLow;  // height of the lowest point of each foot
    CharacterState state;
};

glm::vec3 JointPlace(const RobotBody& body, int joint) { return body.Joint(joint)->transform.Position(); }

std::vector<glm::vec3> SolidPoints(const RobotBody& body, std::initializer_list<int> joints) {
    std::vector<glm::vec3> points;
    for (int joint : joints)
        if (auto* piece = body.Joint(joint)->Get<RobotPiece>())
            for (auto& solid : piece->solids)
                for (auto& vertex : solid.mesh->Vertices())
                    points.push_back(glm::vec3(piece->transform().World() * glm::vec4(vertex.place, 1)));
    return points;
}

float Lowest(const RobotBody& body, int joint) {
    float low = 1;
    for (glm::vec3 point : SolidPoints(body, {joint})) low = std::min(low, point.y);
    return low;
}

class Watcher {
public:
    Watcher(AnimationController& fighter, Findings& found) : fighter_(&fighter), found_(found) {}

    void Look() {
        auto* body = fighter_->Get<RobotBody>();
        if (!body) return;
        Moment now;
        for (int joint : WatchedJoints) now.joints.push_back(fighter_->transform().ToLocal(JointPlace(*body, joint)));
        now.left = JointPlace(*body, S::LFoot), now.right = JointPlace(*body, S::RFoot);
        now.leftLow = Lowest(*body, S::LFoot), now.rightLow = Lowest(*body, S::RFoot);
        now.root = fighter_->transform().Position(), now.state = fighter_->GetState();
        past_.push_back(std::move(now));
        if (past_.size() > 4) past_.pop_front();
        if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return past_.clear();
        ++found_.frames;
        if (past_.size() == 4) FindJumps(), FindSlip();
        FindRise(*body);
    }

private:
    // Finds joints that move far in one frame, but much less in the frames before and after.
    void FindJumps() {
        float since = std::abs(fighter_->myMoveSet->GetCurrentAnimationTime() - fighter_->HitFrameTime());
        bool isStriking = fighter_->IsInOffense() && since < 0.08f;
        for (std::size_t i = 0; i < std::size(WatchedJoints); ++i) {
            if (isStriking && (WatchedJoints[i] == S::LHand || WatchedJoints[i] == S::RHand)) continue;
            auto step = [&](std::size_t k) { return glm::distance(past_[k].joints[i], past_[k + 1].joints[i]); };
            if (step(1) > 0.2f && step(1) > 2.2f * std::max(step(0), step(2))) {
                ++found_.jumps;
                ++found_.jumpsOf[std::string(NameOf(past_[1].state)) + " > " + std::string(NameOf(past_[2].state)) +
                                 " " + std::string(S::Name(WatchedJoints[i]))];
                return;
            }
        }
    }
    void FindSlip() {
        const Moment &before = past_[2], &now = past_[3];
        bool isWalking = (now.state == CharacterState::Forward || now.state == CharacterState::Backward) &&
                         past_[0].state == now.state;
        if (!isWalking) return;
        float least = 1;  // movement of the foot on the floor, which should stand still
        if (now.leftLow < 0.012f) least = std::abs(now.left.x - before.left.x);
        if (now.rightLow < 0.012f) least = std::min(least, std::abs(now.right.x - before.right.x));
        if (least < 1) found_.slipped += least;
        found_.walked += std::abs(now.root.x - before.root.x);
    }
    void FindRise(const RobotBody& body) {
        float high = JointPlace(body, S::Head).y / body.Look().height;
        if (high < 0.3f) low_ = 0;
        else if (low_ >= 0) ++low_;
        if (low_ >= 0 && high > 0.7f) found_.riseFrames.push_back(float(std::exchange(low_, -1)));
    }

    AnimationController* fighter_;
    Findings& found_;
    std::deque<Moment> past_;
    int low_ = -1;
};

class WatchedBlow {
public:
    WatchedBlow(AnimationController& attacker, CharacterState move, Findings& found)
        : attacker_(&attacker),
          victim_(attacker.Opponent().Get()),
          move_(move),
          reaction_(victim_->GetState()),
          found_(found) {
        MeasureContact();
        from_ = victim_->transform().Position().x;
        hand_ = Hand();
    }
    bool GoOn() {
        if (++frames_ > 90) return false;
        if (!victim_->blows.IsStoppedByBlow() && ++freed_ == 9)
            found_.slide[move_].push_back(std::abs(victim_->transform().Position().x - from_));
        if (isStill_ && frames_ > 1) {
            glm::vec3 now = Hand();
            if (glm::distance(now, hand_) < 0.004f) ++still_;
            else if (frames_ > 3) {
                isStill_ = false;
                found_.still[move_].push_back(float(still_));
            }
            hand_ = now;
        }
        if (frames_ > 1 && (attacker_->IsInReaction() || attacker_->IsInSpecialMoveSuccess())) return false;
        if (attackerReady_ < 0 && (attacker_->bIsReadyToAct || attacker_->GetState() != move_)) {
            attackerReady_ = frames_;
            found_.nextInReach[move_].push_back(attacker_->footing.IsOpponentInRange(move_));
        }
        if (victimReady_ < 0 && (victim_->bIsReadyToAct || victim_->GetState() != reaction_)) victimReady_ = frames_;
        if (attackerReady_ < 0 || victimReady_ < 0) return true;
        found_.lead[move_].push_back(float(victimReady_ - attackerReady_));
        return false;
    }

private:
    glm::vec3 Hand() const {
        auto* body = attacker_->Get<RobotBody>();
        glm::vec3 left = JointPlace(*body, S::LHand), right = JointPlace(*body, S::RHand);
        float way = attacker_->transform().Forward().x;
        return left.x * way > right.x * way ? left : right;
    }
    void MeasureContact() {
        auto *own = attacker_->Get<RobotBody>(), *other = victim_->Get<RobotBody>();
        float way = attacker_->transform().Forward().x, least = 100;
        bool isLeft = JointPlace(*own, S::LHand).x * way > JointPlace(*own, S::RHand).x * way;
        auto fist = isLeft ? SolidPoints(*own, {S::LHand}) : SolidPoints(*own, {S::RHand});
        auto trunk = SolidPoints(*other, {S::Pelvis, S::Spine1, S::Spine2, S::Neck, S::Head});
        float deepest = -100;
        for (std::size_t i = 0; i < fist.size(); i += 5) {
            for (std::size_t k = 0; k < trunk.size(); k += 3) least = std::min(least, glm::distance(fist[i], trunk[k]));
            deepest = std::max(deepest, (fist[i].x - JointPlace(*other, S::Spine2).x) * way);
        }
        found_.gap[move_].push_back(least);
        found_.behind[move_].push_back(deepest);
    }

    AnimationController *attacker_, *victim_;
    CharacterState move_, reaction_;
    Findings& found_;
    glm::vec3 hand_;
    float from_;
    int frames_ = 0, freed_ = 0, still_ = 0, attackerReady_ = -1, victimReady_ = -1;
    bool isStill_ = true;
};

class EagerHands {
public:
    EagerHands(unsigned seed, Findings& found) : human_(FightHands::Human(seed, 0.6f)), chance_(seed), found_(found) {}
    FightControls operator()(AnimationController& robot) {
        if (pressed_ >= 0) {
            ++pressed_;
            bool hasCome = robot.IsInOffense() && robot.mechanimanimState->secondsPlayed < 0.05f && pressed_ > 1;
            if (robot.bIsReadyToAct && readyAt_ < 0) readyAt_ = pressed_;
            bool isHit = robot.IsInReaction() && robot.mechanimanimState->secondsPlayed < 0.02f;
            if (isHit || pressed_ > 40) pressed_ = -1;
            else if (hasCome || (readyAt_ >= 0 && pressed_ > readyAt_ + 3)) {
                if (readyAt_ <= 8) ++found_.presses[busyWith_].first, found_.presses[busyWith_].second += !hasCome;
                pressed_ = -1;
            }
            return {};
        }
        if (!robot.bIsReadyToAct && GameStateMachine::State == ZELTGameState::Fight_With_AI && chance_.Chance(0.12f)) {
            pressed_ = 0, readyAt_ = -1;
            busyWith_ = robot.IsInLPAttack()         ? "light blow"
                        : robot.IsInHPAttack()       ? "heavy blow"
                        : robot.IsInBlockReaction()  ? "block"
                        : robot.IsInAttackReaction() ? "hit"
                                                     : "anything else";
            return {.light = true};
        }
        return human_(robot);
    }

private:
    HeadlessFight::Hands human_;
    engine::Random chance_;
    Findings& found_;
    int pressed_ = -1, readyAt_ = -1;
    std::string busyWith_;
};

class Observer : public engine::Tracked {
public:
    explicit Observer(Findings& found) : found_(found) {
        AnimationController::OnStateChangeEvent.Add(this, &Observer::OnState);
    }
    void Look() {
        const ZELTTagManager& teams = Fight::Current().teams;
        AnimationController *player = teams.GetCurrentPlayer(), *opponent = teams.GetCurrentOpponent();
        if (!InitBaseGame::Instance() || !player || !opponent) return;
        if (GameStateMachine::State == ZELTGameState::Init) {
            ++startFrames_;
            return;
        }
        if (startFrames_) found_.startSeconds.push_back(float(std::exchange(startFrames_, 0)) / 60);
        for (AnimationController* fighter : {player, opponent})
            watchers_.try_emplace(fighter, *fighter, found_).first->second.Look();
        for (auto& [attacker, move] : landed_) blows_.emplace_back(*attacker, move, found_);
        landed_.clear();
        std::erase_if(blows_, [](WatchedBlow& blow) { return !blow.GoOn(); });
        WatchSizes(*player);
        WatchOpponent(*opponent);
        WatchFall(*player);
    }
    void End() {
        if (fall_ > 0) found_.fallFrames.push_back(float(fall_));
        if (isBeaten_ && !fall_) found_.fallFrames.push_back(0);
    }

private:
    void OnState(AnimationController* fighter, CharacterState, CharacterState now) {
        AnimationController* other = fighter->Opponent().Get();
        if (!other || GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
        if (States::IsAttackReaction(now) && States::IsOffensive(other->blows.BlowState()))
            landed_.emplace_back(other, other->blows.BlowState());
        if (fighter->IsUserRobot() && States::IsOffensive(now)) attackedAt_ = Time::Now();
        if (!fighter->IsUserRobot() && States::IsBlock(now) && other->IsInOffense())
            found_.guardAfter.push_back(float(Time::Now() - attackedAt_) * 60);
    }
    void WatchSizes(AnimationController& player) {
        auto* eye = engine::Camera::Main();
        auto* body = player.Get<RobotBody>();
        if (!eye || !body) return;
        bool isSpecial = GameStateMachine::State == ZELTGameState::Special;
        if (!isSpecial && GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
        glm::vec3 feet = player.transform().Position();
        float size = eye->ToScreen(feet + glm::vec3(0, body->Look().height, 0)).y - eye->ToScreen(feet).y;
        (isSpecial ? found_.specialSize : found_.ordinarySize).push_back(size / 1080);
    }
    void WatchOpponent(AnimationController& opponent) {
        if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
        ++found_.watched;
        found_.idle += opponent.IsInIdle();
    }
    void WatchFall(AnimationController& player) {
        if (player.m_HealthManager->m_CurrentHealth > 0) return;
        isBeaten_ = true;
        auto* piece = player.Get<RobotBody>()->Joint(S::Spine2)->Get<RobotPiece>();
        bool isFalling = player.state == CharacterState::FallDown || player.state == CharacterState::Corpse ||
                         player.state == CharacterState::RipOffReaction;
        fall_ += isFalling && piece && piece->Object().IsActiveInScene() && piece->IsEnabled();
    }

    Findings& found_;
    std::map<AnimationController*, Watcher> watchers_;
    std::vector<std::pair<AnimationController*, CharacterState>> landed_;
    std::list<WatchedBlow> blows_;
    double attackedAt_ = 0;
    int startFrames_ = 0, fall_ = 0;
    bool isBeaten_ = false;
};

void Print(const Findings& f) {
    auto share = [](auto& values, auto test) {
        return values.empty() ? 0 : 100 * double(std::ranges::count_if(values, test)) / double(values.size());
    };
    fmt::print("getting up: {} times, middle {:.0f} frames, under 12 frames {:.0f}%\n", f.riseFrames.size(),
               Middle(f.riseFrames), share(f.riseFrames, [](float v) { return v < 12; }));
    fmt::print("jumps of a joint: one in {:.1f} s of a robot\n", f.frames / 60.0 / std::max(f.jumps, 1));
    std::vector<std::pair<int, std::string>> most;
    for (auto& [what, times] : f.jumpsOf) most.emplace_back(times, what);
    std::ranges::sort(most, std::greater());
    for (std::size_t i = 0; i < std::min<std::size_t>(most.size(), 12); ++i)
        fmt::print("  {} {}\n", most[i].first, most[i].second);
    fmt::print("{:22}{:>6}{:>8}{:>8}{:>8}{:>8}{:>8}{:>8}\n", "landed blow", "times", "still", "slide", "gap", "behind",
               "lead", "again");
    for (auto& [move, gaps] : f.gap) {
        auto middle = [&](auto& all) { return all.contains(move) ? Middle(all.at(move)) : 0; };
        fmt::print("{:22}{:6}{:8.0f}{:8.2f}{:8.2f}{:8.2f}{:8.0f}{:7.0f}%\n", NameOf(move), gaps.size(), middle(f.still),
                   middle(f.slide), Middle(gaps), middle(f.behind), middle(f.lead),
                   f.nextInReach.contains(move) ? share(f.nextInReach.at(move), [](float v) { return v > 0; }) : 0);
    }
    for (auto& [busy, presses] : f.presses)
        fmt::print("presses up to 8 frames early, after {}: {}, lost {:.0f}%\n", busy, presses.first,
                   100.0 * presses.second / presses.first);
    fmt::print("the player's robot falls: {} times, middle {:.0f} frames in sight\n", f.fallFrames.size(),
               Middle(f.fallFrames));
    fmt::print("height in the picture: {:.0f}%, in special moves {:.0f}%\n", 100 * Middle(f.ordinarySize),
               100 * Middle(f.specialSize));
    fmt::print("feet slip {:.0f}% of the way\n", 100 * f.slipped / std::max(f.walked, 0.01f));
    fmt::print("the opponent stands {:.0f}% of the time; guards against {} attacks, {:.0f}% of them within 11 frames\n",
               100.0 * f.idle / std::max(f.watched, 1), f.guardAfter.size(),
               share(f.guardAfter, [](float v) { return v < 11.5f; }));
    fmt::print("a fight begins after {:.1f} s\n", Middle(f.startSeconds));
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    int fights = 10, difficulty = 50, seed = 1;
    bool isPassive = false, isOfTouches = false;
    std::vector<std::string> names;
    CommandLine line(count, arguments);
    line("--difficulty", difficulty), line("--seed", seed), line("--passive", isPassive);
    line("--touches", isOfTouches), line("--pictures", Touches::folder), line("--robots", names);
    line("FIGHTS", fights);
    line.End();
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) return 1;
    if (names.empty())
        for (auto& robot : CharMasterCollection::Instance().m_CharCollection) names.push_back(robot->m_prefabName);
    Findings found;
    for (int i = 0; i < fights; ++i) {
        unsigned draw = unsigned(seed * 1000 + i);
        Random::Game.Seed(draw);
        engine::Random chance(draw);
        auto robot = [&] { return HeadlessFight::Team{HeadlessFight::RobotLike(chance.Pick(names))}; };
        FightSetup setup;
        setup.aiDifficulty = difficulty, setup.aiSeed = draw * 2, setup.playerLevel = 10;
        auto hands = isPassive     ? FightHands::Nothing()
                     : isOfTouches ? (i % 2 ? FightHands::Random(draw) : FightHands::Human(draw, 0.7f))
                                   : HeadlessFight::Hands(EagerHands(draw, found));
        HeadlessFight fight(robot(), robot(), setup, hands);
        Observer observer(found);
        Touches touches;
        fight.onStep = [&] {
            if (isOfTouches) touches.Look();
            else observer.Look();
        };
        fight.Run(300);
        observer.End();
    }
    if (isOfTouches) Touches::Print();
    else Print(found);
    engine::Reset();
    Window::Close();
    return 0;
}
