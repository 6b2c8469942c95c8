#include "engine/base/Random.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/match/FightHands.h"

namespace {

using Controls = FightControls;
using FightHands::Waiting;

class WaitingHands {
public:
    WaitingHands(unsigned seed, Waiting how) : chance_(seed), how_(std::move(how)) {}

    Controls operator()(AnimationController& robot) {
        const AnimationController& other = *robot.Opponent();
        Watch(robot, other);
        if (leapLeft_ > 0) return ComeBack(robot);
        Waiting::Answer answer = how_.answers[answer_];
        bool reads = answer == Waiting::Read, isLate = answer == Waiting::LeapLate || reads;
        if (reads && other.blows.isBraced) return willReact_ && jumpingFor_ == reactionTime_ ? Leap() : Guard();
        if (willReact_ && guardBreakerFor_ > 0 && guardBreakerFor_ == reactionTime_ + (isLate ? Later : 0)) {
            if (answer == Waiting::Strike || (reads && delayedFor_ >= reactionTime_)) return {.light = true};
            return Leap();
        }
        bool isAttacking =
            willReact_ && openFor_ > reactionTime_ && openFor_ <= reactionTime_ + 3 && robot.bIsReadyToAct;
        if (!isAttacking) return Guard();
        return openFor_ > reactionTime_ + 1 ? StrikeOpen(robot, ANALOG_STATE::NULL_) : Controls();
    }

private:
    static constexpr int LeapTakes = 28, Later = 18;  // frames that a leap takes, and by which a late answer is delayed

    void Watch(const AnimationController& robot, const AnimationController& other) {
        guardBreakerFor_ = other.state == CharacterState::PowerfulTurbo ? guardBreakerFor_ + 1 : 0;
        delayedFor_ = guardBreakerFor_ > 0 && (other.blows.isHeldBack || delayedFor_ > 0) ? delayedFor_ + 1 : 0;
        jumpingFor_ = other.blows.charge > 0 ? jumpingFor_ + 1 : 0;
        openFor_ = other.blows.IsOpen() ? openFor_ + 1 : 0;
        if (guardBreakerFor_ == 1 || openFor_ == 1)
            reactionTime_ = how_.react + chance_.Range(-4, 5), willReact_ = chance_.Chance(how_.heeds);
        bool isHit = robot.IsInAttackReaction();
        if (isHit && !wasHit_ && willReact_) answer_ = (answer_ + 1) % how_.answers.size();
        wasHit_ = isHit;
    }

    Controls Guard() const {
        return {.stick = how_.isAtRopes ? ANALOG_STATE::LEFT : ANALOG_STATE::NULL_, .block = true};
    }
    Controls Leap() {
        leapLeft_ = LeapTakes;
        return {.stick = ANALOG_STATE::LEFT, .dash = true};
    }
    Controls ComeBack(const AnimationController& robot) {
        if (--leapLeft_ > 0) return {};
        return openFor_ > 0 ? StrikeOpen(robot, ANALOG_STATE::RIGHT) : Guard();
    }
    // Attacks an opponent that can't guard: with a heavy attack or, with `wantsSpecials`, with a special move. Until
    // there is enough energy for that, with light attacks.
    Controls StrikeOpen(const AnimationController& robot, ANALOG_STATE stick) const {
        if (!how_.wantsSpecials) return {.stick = stick, .heavy = true};
        if (robot.battleGauge->IsInSpecial()) return {.special = true};
        return {.stick = ANALOG_STATE::RIGHT, .light = true};
    }

    engine::Random chance_;
    Waiting how_;
    std::size_t answer_ = 0;
    int guardBreakerFor_ = 0, delayedFor_ = 0, jumpingFor_ = 0, openFor_ = 0, reactionTime_ = 0,
        leapLeft_ = 0;  // frames
    bool willReact_ = true, wasHit_ = false;
};

}  // namespace

HeadlessFight::Hands FightHands::Waiter(unsigned seed, Waiting how) { return WaitingHands(seed, std::move(how)); }
