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
        if (leapt_ > 0) return ComeBack(robot);
        Waiting::Answer answer = how_.answers[answer_];
        bool reads = answer == Waiting::Read, isLate = answer == Waiting::LeapLate || reads;
        if (reads && other.blows.isBraced) return isAwake_ && jumpsFor_ == sees_ ? Leap() : Guard();
        if (isAwake_ && raisedFor_ > 0 && raisedFor_ == sees_ + (isLate ? Later : 0)) {
            if (answer == Waiting::Strike || (reads && hangsFor_ >= sees_)) return {.light = true};
            return Leap();
        }
        bool isAnswering = isAwake_ && openFor_ > sees_ && openFor_ <= sees_ + 3 && robot.bIsReadyToAct;
        if (!isAnswering) return Guard();
        return openFor_ > sees_ + 1 ? StrikeOpen(robot, ANALOG_STATE::NULL_) : Controls();
    }

private:
    static constexpr int LeapTakes = 28, Later = 18;  // frames

    void Watch(const AnimationController& robot, const AnimationController& other) {
        raisedFor_ = other.state == CharacterState::PowerfulTurbo ? raisedFor_ + 1 : 0;
        hangsFor_ = raisedFor_ > 0 && (other.blows.isHeldBack || hangsFor_ > 0) ? hangsFor_ + 1 : 0;
        jumpsFor_ = other.blows.charge > 0 ? jumpsFor_ + 1 : 0;
        openFor_ = other.blows.IsOpen() ? openFor_ + 1 : 0;
        if (raisedFor_ == 1 || openFor_ == 1)
            sees_ = how_.react + chance_.Range(-4, 5), isAwake_ = chance_.Chance(how_.heeds);
        bool isHit = robot.IsInAttackReaction();
        if (isHit && !wasHit_ && isAwake_) answer_ = (answer_ + 1) % how_.answers.size();
        wasHit_ = isHit;
    }

    Controls Guard() const {
        return {.stick = how_.isAtRopes ? ANALOG_STATE::LEFT : ANALOG_STATE::NULL_, .block = true};
    }
    Controls Leap() {
        leapt_ = LeapTakes;
        return {.stick = ANALOG_STATE::LEFT, .dash = true};
    }
    Controls ComeBack(const AnimationController& robot) {
        if (--leapt_ > 0) return {};
        return openFor_ > 0 ? StrikeOpen(robot, ANALOG_STATE::RIGHT) : Guard();
    }
    // A player who relies on special moves attacks lightly instead, to fill the gauge.
    Controls StrikeOpen(const AnimationController& robot, ANALOG_STATE stick) const {
        if (!how_.wantsSpecials) return {.stick = stick, .heavy = true};
        if (robot.battleGauge->IsInSpecial()) return {.special = true};
        return {.stick = ANALOG_STATE::RIGHT, .light = true};
    }

    engine::Random chance_;
    Waiting how_;
    std::size_t answer_ = 0;
    int raisedFor_ = 0, hangsFor_ = 0, jumpsFor_ = 0, openFor_ = 0, sees_ = 0, leapt_ = 0;  // frames
    bool isAwake_ = true, wasHit_ = false;
};

}  // namespace

HeadlessFight::Hands FightHands::Waiter(unsigned seed, Waiting how) { return WaitingHands(seed, std::move(how)); }
