#pragma once
#include <algorithm>
#include <array>

#include "engine/base/Random.h"
#include "engine/base/Tracked.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"

// How a charge ended that the player began in front of a guard.
inline constexpr const char* ChargeEnds[] = {"broke it",    "was stopped", "was taken back",
                                             "was parried", "missed",      "met a blow"};

// Counts the moments of a ring fight that a player would call unfair.
struct RingFaults {
    static constexpr std::size_t Frames = 48;
    using ByFrames = std::array<int, Frames>;
    ByFrames seenBlows{}, seenChained{},
        seenGrips{};                // hits by the opponent, by the number of frames for which they could be seen before
    ByFrames afterGuard{};          // hits by the opponent, by the frames since its guard stopped a blow
    std::array<int, 16> through{};  // visible contacts without an effect, by the role of the robot that was touched
    std::array<int, 16> unguarded{};  // hits on a robot with a visible guard, by the robot's role
    // The opponent's guards that stopped a blow by the player, by the frames for which they could be seen before.
    ByFrames guardsSeen{};
    // Guards that stopped a blow by the player, by the frames from the start of the blow to the start of the guard.
    ByFrames guardsAnswer{};
    ByFrames beatenFirst{};  // blows by the player, by the number of frames that the victim could act before the player
    int onlyOne = 0;         // cases in which only one of two blows at the same moment counted
    std::array<int, std::size(ChargeEnds)> atGuard{};
    // The player's presses, and those without an effect, by the robot's role at that time.
    std::array<int, 16> presses{}, lost{};
    ByFrames waited{};  // presses that had an effect, by the tenths of a second until the move began
};

class RingFairness : public engine::Tracked {
public:
    explicit RingFairness(RingFaults& faults) : faults_(faults) {
        ControlsScript::OnBlow.Add(this, [this](const RingBlow& blow) { OnBlow(blow); });
    }
    void Step(const RingMatch& match) {
        ++frame_;
        const ControlsScript& robot = match.Opponent();
        bool isAttacking = robot.Role() == eRingRole::Striking || robot.Role() == eRingRole::Gripping;
        if (isAttacking && (!wasAttacking_ || (robot.Blows() != blows_ && robot.Chain() > 1))) since_ = frame_;
        wasAttacking_ = isAttacking, blows_ = robot.Blows();
        bool isOn = match.Player().IsAttacking();
        if (isOn && (!isOn_ || (match.Player().Blows() != begun_ && match.Player().Chain() > 1))) onSince_ = frame_;
        WatchCharge(match);
        isOn_ = isOn, begun_ = match.Player().Blows();
        for (const ControlsScript* one : {&match.Player(), &match.Opponent()}) {
            bool isComing = one->Role() == eRingRole::Striking && one->LandsIn() > -0.5f;
            Side& side = sides_[one->IsPlayer()];
            faults_.onlyOne += side.isOwed && !side.hasLanded;
            bool isGuarding = one->Robot().IsInBlock() || one->Robot().IsInBlockReaction();
            int lowered = isGuarding ? 0 : side.lowered + 1;
            int guarded = isGuarding ? side.seenGuarded + 1 : lowered > StillUp ? 0 : side.seenGuarded;
            side = {one->Role(), isComing ? one->LandsIn() : 9, guarded, lowered};
        }
        WatchVictim(match);
    }

private:
    struct Side {
        eRingRole role{};
        float landsIn = 9;
        int seenGuarded = 0, lowered = 0;        // frames for which a guard could be seen, and since it was lowered
        bool isOwed = false, hasLanded = false;  // isOwed: was hit just before its own blow would have landed
    };
    // Counts for how many frames the victim of the player's blow can act before the player can.
    void WatchVictim(const RingMatch& match) {
        const ControlsScript &player = match.Player(), &victim = match.Opponent();
        if (!hasHit_) return;
        hasHit_ = player.Role() == eRingRole::Striking && player.Blows() == hitWith_;
        if (!hasHit_) Count(faults_.beatenFirst, actsSooner_);
        else actsSooner_ += victim.Role() <= eRingRole::Taunting;
    }
    // If a charge ends without any other result, the player has broken it off.
    void WatchCharge(const RingMatch& match) {
        const ControlsScript& player = match.Player();
        bool isOn = player.Role() == eRingRole::Gripping && player.Playing().IsCharge();
        bool isDrawn = player.IsDrawnBack();
        if (isAtGuard_ && !isOn && !isDrawn) EndCharge(2);
        if (std::exchange(isDrawn_, isDrawn) < isDrawn) isAtGuard_ = sides_[0].seenGuarded >= Stands;
    }
    void EndCharge(std::size_t how) { faults_.atGuard[how] += std::exchange(isAtGuard_, false); }
    void NoteCharge(const RingBlow& blow) {
        if (!blow.striker->IsPlayer()) {
            int stops = std::exchange(stops_, blow.striker->tally.stops);
            return blow.outcome == eRingOutcome::Landed ? EndCharge(stops_ > stops ? 1 : 5) : void();
        }
        if (blow.isGrip)
            EndCharge(blow.outcome == eRingOutcome::Landed ? 0 : blow.outcome == eRingOutcome::Missed ? 4 : 3);
    }
    static void Count(RingFaults::ByFrames& counts, int frames) {
        ++counts[std::min(std::size_t(frames), RingFaults::Frames - 1)];
    }
    void OnBlow(const RingBlow& blow) {
        bool isPlayer = blow.striker->IsPlayer(), hasLanded = blow.outcome == eRingOutcome::Landed;
        NoteCharge(blow);
        Side& victim = sides_[!isPlayer];
        sides_[isPlayer].hasLanded = true;
        if (hasLanded) victim.isOwed = victim.landsIn < 0.04f;
        bool touches = blow.striker->Distance() <= blow.striker->Room() + 0.5f;
        if (blow.outcome == eRingOutcome::Missed && touches && victim.role != eRingRole::Dodging)
            ++faults_.through[std::size_t(victim.role)];
        if (hasLanded && !blow.isGrip && victim.seenGuarded > 10 && victim.role != eRingRole::Dodging)
            ++faults_.unguarded[std::size_t(victim.role)];
        if (isPlayer && blow.outcome == eRingOutcome::Guarded) guarded_ = frame_;
        if (isPlayer && blow.outcome == eRingOutcome::Guarded) Count(faults_.guardsSeen, victim.seenGuarded);
        int after = frame_ - onSince_ - victim.seenGuarded;
        if (isPlayer && blow.outcome == eRingOutcome::Guarded && after > 0) Count(faults_.guardsAnswer, after);
        if (isPlayer && hasLanded && !blow.isGrip) hasHit_ = true, hitWith_ = blow.striker->Blows(), actsSooner_ = 0;
        if (isPlayer || !hasLanded) return;
        auto& seen = blow.isGrip ? faults_.seenGrips : blow.isOpener ? faults_.seenBlows : faults_.seenChained;
        Count(seen, frame_ - since_);
        Count(faults_.afterGuard, frame_ - guarded_);
    }

    RingFaults& faults_;
    static constexpr int StillUp = 5;  // frames in which the arms come down
    static constexpr int Stands = 20;  // frames after which a player has noticed a guard
    int frame_ = 0, since_ = 0, guarded_ = -99, blows_ = 0, hitWith_ = 0, actsSooner_ = 0;
    int onSince_ = 0, begun_ = 0;  // when the player's attack began, and the attack's number
    int stops_ = 0;
    bool isAtGuard_ = false, isDrawn_ = false;
    bool wasAttacking_ = false, hasHit_ = false, isOn_ = false;
    std::array<Side, 2> sides_;
};

// Presses a key at random moments, whatever the robot is doing, and waits for the effect.
class PressProbe {
public:
    void Step(ControlsScript& robot, RingFaults& faults, engine::Random& draw) {
        if (robot.Role() >= eRingRole::Away) return Forget();  // presses have another effect while a robot is held
        if (Done(robot) != before_ && button_ != eButton::MAX) ++faults.waited[std::size_t(waits_ / 6)];
        if (Done(robot) != before_) Forget();
        if (button_ != eButton::MAX && ++waits_ > LongestWait) ++faults.lost[std::size_t(role_)], Forget();
        if (button_ != eButton::MAX || !draw.Chance(0.05f)) return;
        constexpr eButton keys[] = {eButton::TAP, eButton::TAP, eButton::RIGHT_SWIPE, eButton::CHARGE, eButton::MOVE_3};
        button_ = keys[std::size_t(draw.Range(0, 5))], role_ = robot.Role(), before_ = Done(robot);
        if (IsCard(button_)) robot.Energy().fillEnergy();
        ++faults.presses[std::size_t(role_)];
        robot.Press(button_);
    }

private:
    static constexpr int LongestWait = 180;
    void Forget() { button_ = eButton::MAX, waits_ = 0; }
    static int Done(const ControlsScript& robot) {
        return robot.tally.strikes + robot.tally.charges + robot.tally.cards;
    }
    eButton button_ = eButton::MAX;
    eRingRole role_{};
    int waits_ = 0, before_ = 0;
};
