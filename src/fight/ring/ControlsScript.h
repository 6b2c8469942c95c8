#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "fight/ring/EnergySystem.h"
#include "fight/ring/MoveMapBase.h"
#include "fight/ring/RingGuard.h"
#include "fight/ring/RingTypes.h"

class AnimationController;
class RingHost;
enum class eAbilityTriggerType : int;
enum class eGameplayAction : int;

class ControlsScript;

struct RingBlow {
    ControlsScript* striker = nullptr;
    eRingOutcome outcome{};
    // isOpener: the combo has had one blow; isEnder: no other blow can follow.
    bool isGrip = false, isOpener = false, isEnder = false;
};

// Leads one robot by the rules of a ring fight.
class ControlsScript : public Component {
public:
    static constexpr float GuardRises = 0.17f;   // seconds for which a guard of the AI is seen before it counts
    static constexpr float UntilCharge = 0.15f;  // seconds after which the held heavy key means a charge

    void Lead(AnimationController& robot, RingHost& match);
    void SetOpponent(ControlsScript& other);  // call it again after each change of robots

    void Press(eButton button);
    void Release(eButton button);
    void Guard(bool mayParry);
    // Slows attacks, so that they can be seen for about this many seconds before they land.
    void ShowBlowsFor(float seconds) { leastSeenFor_ = seconds; }
    void DrawBack(bool isHeld);
    void AllowFeints(bool may) { mayFeint_ = may; }
    void Walk();  // one step towards the other robot, or back if that is near
    void Step(float seconds);
    void MeetAtOnce();  // lets two attacks that almost coincide land in the same frame

    eRingRole Role() const { return role_; }
    bool IsAsked() const { return wanted_ != eButton::MAX; }
    bool HoldsGuard() const { return guard_.IsHeld(); }
    bool LooksOpen() const;  // the robot can't guard, or couldn't a moment ago
    bool IsFree() const { return role_ == eRingRole::Free || role_ == eRingRole::Guarding; }
    bool IsAttacking() const { return role_ == eRingRole::Striking || role_ == eRingRole::Gripping; }
    bool IsPlayer() const;
    float Health() const;
    bool IsBeaten() const;
    // The robot's health is low enough for a pin.
    bool IsWeak() const { return Health() <= PinHealth(); }
    const EnergySystem& Energy() const { return energy_; }
    EnergySystem& Energy() { return energy_; }
    const Card* CardOf(eButton button) const { return cards_.GetCard(button); }
    bool CanPay(const Card& card) const { return energy_.CanPay(card.m_cost); }
    float Distance() const;
    int NormalizedDistance() const;  // percent, from 0 (nearly touching) to 100 (as far apart as possible)
    bool IsOnArenaEdge() const;
    // The robot has just got up. No card can grab it yet, unless it is dazed.
    bool StandsFirm() const { return sinceStood_ < 0.5f && !IsDazed(); }
    bool IsDazed() const { return dazedFor_ > 0 && (role_ == eRingRole::Open || role_ == eRingRole::Reeling); }
    // The robot has guarded for long enough that a person can have noticed it.
    bool StandsInGuard() const { return role_ == eRingRole::Guarding && guard_.SeenFor() >= 0.25f; }
    bool HasJustGuarded() const { return guard_.SinceBlock() < 0.3f; }
    bool IsWindingUp() const { return isWindingUp_; }
    bool IsDrawnBack() const;     // the robot's arm is back, but a heavy blow and a charge are both still possible
    bool MayStillStrike() const;  // the robot's charge can't be told from a heavy blow yet
    int Blows() const { return blows_; }  // blows and grabs begun so far
    const Card& Playing() const { return playing_; }
    // Seconds until the attack lands; only a guess while the robot still runs up.
    float LandsIn() const { return landsIn_; }
    int Chain() const { return chain_; }
    AnimationController& Robot() const { return *robot_; }
    ControlsScript& Other() const { return *other_; }

    void Show(eRingRole role, CharacterState state, const std::string& clip = {}, float fade = 0.1f);
    void StandUp(float lies = 0);  // gets up after `lies` seconds on the floor
    void Rest();
    void Stun(float seconds);
    void Daze(float seconds);  // like Stun, but a hit doesn't end it
    void Push(float metres, float seconds) { speed_ = metres / seconds, pushedFor_ = seconds; }
    void PayFor(eButton button, float price);
    float Room() const;
    float LeastDistance() const;
    float Facing() const;
    void EndHitStreak();
    void Tell(eGameplayAction action, float seconds = 1.2f) const;
    void Tell(const char* key, float seconds = 1.2f) const;
    void Say(const char* key) const;
    void Raise(eAbilityTriggerType trigger) const;  // starts abilities of both robots that wait for this event

    float PinHealth() const;
    bool PinsEarly() const;     // the robot has an ability to pin the other one at more health
    int LastChanceNum() const;  // how often the robot can still escape when it is counted out
    void TakeLastChance() { --lastChances_; }

    static Event<const RingBlow&> OnBlow;

    struct Tally {
        int strikes = 0, parries = 0, charges = 0, cards = 0, guarded = 0, missed = 0;
        int held = 0, couldAnswer = 0, answered = 0, early = 0, done = 0, pins = 0, countOuts = 0, kickOuts = 0;
        int broken = 0;  // combos that ended because the next press came too early
        int stops = 0;   // charges of the other robot that a blow has stopped
    } tally;

private:
    void Begin(eButton button);
    Routine Strike(Card card);
    Routine Grip(eButton button);
    void AnnounceGrip();
    void EndAnnouncement();
    void ForgetPress();
    void LandIn(float seconds);
    void WindUp(float seconds);
    float DrawnBackFor() const;  // seconds for which the arm has been back already, up to `UntilCharge`
    void TakeBack();
    Routine DashBack();
    Routine Taunt();
    Routine Dash();
    Routine Approach(float reach);
    Routine Lie(float seconds);
    Routine Step(CharacterState way);
    void ShowHit(eRingRole role, CharacterState reaction);
    Routine Reel(CharacterState reaction, float seconds);
    Routine Wait(eRingRole role, CharacterState state, float seconds);
    bool RegainsBalance() const;
    bool MayFollowUp() const;
    bool MayFinishWaiter() const;
    bool HasUpperHand() const;
    bool MustWait(eButton button) const;
    float KeptFor(eButton button) const;  // seconds for which a press waits for its moment
    float PaceTo(float lands, float since);
    double SeenSince(double began) const;
    eRingOutcome Land();
    eRingOutcome StandOpen(CharacterState blow);
    int FramesOpen() const;  // frames of stun after a blow that a guard has stopped
    bool WouldTrade() const;
    bool YieldsToBlow() const;
    void Trade();
    bool HasJustLeapt() const;
    eRingOutcome Take(const Card& card, CharacterState blow, float factor);
    void Report(eRingOutcome outcome, bool isGrip, bool isEnder);
    bool HasGuardUp() const;
    eRingOutcome TakeOnGuard(const Card& card, CharacterState blow, float factor);
    void ReportGuarded(const Card& card);
    void ReportMiss(const Card& card);
    void Stagger();
    void CountHit(ControlsScript& victim);
    void SetHitStreakDamagePercent(float percent);
    float Damage(const Card& card) const;
    void Move(float seconds, float clipWay);
    void StepGuard(float seconds);
    bool IsUnseen() const;
    bool IsSurprised() const;
    void ReportPinHealth();
    void KeepPayable();

    Ref<AnimationController> robot_;
    Ref<ControlsScript> other_;
    RingHost* match_ = nullptr;
    EnergySystem energy_;
    MoveMapBase cards_;
    RingGuard guard_;

    eRingRole role_ = eRingRole::Free;
    eButton wanted_ = eButton::MAX;  // a button press that waits until the robot can begin the move; a hit cancels it
    float wantedFor_ = 0, leastSeenFor_ = 0;
    bool hasWaited_ = false;
    int chain_ = 0, blows_ = 0, hits_ = 0, guardedSinceGrip_ = 0;
    // Percent of extra damage after a hit streak, and the seconds for which it still lasts.
    float hitStreakPercent_ = 0, hitStreakTimeOut_ = 0;
    Card playing_;
    bool hasLanded_ = false, isEnder_ = false;  // the latest blow has hit; no other one can follow it in the combo
    // A press came too early to continue the combo; a guard stopped the blow.
    bool isBroken_ = false, wasStopped_ = false;
    float landsIn_ = 0;
    double beganAt_ = 0;
    bool pressedBeforeHit_ = false;  // a button was pressed before anybody could see that the blow hits
    bool followsBlow_ = false;       // the other robot can't avoid the current grab
    bool isAnnounced_ = false;
    bool mayFeint_ = false;
    bool isWindingUp_ = false;
    float sinceOpen_ = 9;
    float sinceStood_ = 9;
    float speed_ = 0, pushedFor_ = 0;  // metres a second, forwards, and for how many seconds
    int lastChances_ = 0;
    bool hasStaggered_ = false;
    float dazedFor_ = 0;  // seconds for which a hit doesn't end the stun
    bool wasFull_ = false;
    float payable_ = 0;  // price of the dearest card that the robot could pay in the last step
    float pinMultiplier_ = 1;
};
