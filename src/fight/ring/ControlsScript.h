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

// A blow or a grip that has come to its end.
struct RingBlow {
    ControlsScript* striker = nullptr;
    eRingOutcome outcome{};
    bool isGrip = false, isOpener = false, isEnder = false;  // of a chain of blows
};

// Leads one robot by the rules of a ring fight, in place of the player's controls and of the live AI. What it does next
// is the routine "Move": a blow that lands ends the other one's and puts its own in the place. What two robots do while
// one holds the other is RingExchange's.
class ControlsScript : public Component {
public:
    static constexpr float GuardRises = 0.17f;   // seconds, before an opponent's helps him: nobody sees it sooner
    static constexpr float UntilCharge = 0.15f;  // held so long, a hard blow becomes a charge

    void Lead(AnimationController& robot, RingHost& match);
    void SetOpponent(ControlsScript& other);  // again after each change of robots

    void Press(eButton button);
    void Release(eButton button);
    void Guard(bool mayParry);                                     // until BLOCK is released
    void ShowBlowsFor(float seconds) { leastSeenFor_ = seconds; }  // at least, before they land
    void DrawBack(bool isHeld);                      // each frame, for a key that may mean a hard blow or a charge
    void AllowFeints(bool may) { mayFeint_ = may; }  // whether an opponent's next charges may be taken back
    void Walk();               // a step up to the other one or away, out of which it can do anything
    void Step(float seconds);  // of the fight: clip, place, energy; then what the hands wait for
    void MeetAtOnce();         // when its blow and the other one's come in the same moment

    // --- what others ask
    eRingRole Role() const { return role_; }
    bool IsAsked() const { return wanted_ != eButton::MAX; }  // for something that can't begin yet
    bool HoldsGuard() const { return guard_.IsHeld(); }
    bool LooksOpen() const;  // neither his guard nor a leap comes now
    bool IsFree() const { return role_ == eRingRole::Free || role_ == eRingRole::Guarding; }
    bool IsAttacking() const { return role_ == eRingRole::Striking || role_ == eRingRole::Gripping; }
    bool IsPlayer() const;
    float Health() const;  // 0 to 1
    bool IsBeaten() const;
    bool IsWeak() const { return Health() <= PinHealth(); }  // it may be pinned; a blow leaves it open to be thrown out
    const EnergySystem& Energy() const { return energy_; }
    EnergySystem& Energy() { return energy_; }
    const Card* CardOf(eButton button) const { return cards_.GetCard(button); }
    bool CanPay(const Card& card) const { return energy_.CanPay(card.m_cost); }
    float Distance() const;
    int NormalizedDistance() const;  // between their bodies, in percent of the largest
    bool IsOnArenaEdge() const;      // with its back to the ropes
    // Nobody can grab it just after it has got up, unless it is dazed.
    bool StandsFirm() const { return sinceStood_ < 0.5f && !IsDazed(); }
    bool IsDazed() const { return dazedFor_ > 0 && (role_ == eRingRole::Open || role_ == eRingRole::Reeling); }
    // As everybody has seen.
    bool StandsInGuard() const { return role_ == eRingRole::Guarding && guard_.SeenFor() >= 0.25f; }
    bool HasJustGuarded() const { return guard_.SinceBlock() < 0.3f; }
    bool IsWindingUp() const { return isWindingUp_; }  // for a charge
    bool IsDrawnBack() const;                          // free, with the heavy key down: nobody knows yet for what
    bool MayStillStrike() const;                       // as far as one can see: both begin alike
    int Blows() const { return blows_; }               // begun so far
    const Card& Playing() const { return playing_; }   // the latest of them
    float LandsIn() const { return landsIn_; }         // seconds; 0 or less: it has landed
    int Chain() const { return chain_; }               // blows in a row
    AnimationController& Robot() const { return *robot_; }
    ControlsScript& Other() const { return *other_; }

    // --- what an exchange does with it. Each ends what it was doing.
    void Show(eRingRole role, CharacterState state, const std::string& clip = {}, float fade = 0.1f);
    void StandUp(float lies = 0);  // after so many seconds on the floor
    void Rest();
    void Stun(float seconds);
    void Daze(float seconds);  // blows don't wake it from that
    void Push(float metres, float seconds) { speed_ = metres / seconds, pushedFor_ = seconds; }
    void PayFor(eButton button, float price);
    float Room() const;           // that the bodies of both take, from one middle to the other
    float LeastDistance() const;  // so near they come while they are free
    float Facing() const;
    void EndHitStreak();                                            // his row of them
    void Tell(eGameplayAction action, float seconds = 1.2f) const;  // a notice on its side
    void Tell(const char* key, float seconds = 1.2f) const;
    void Say(const char* key) const;                // a word beside it: why something has failed
    void Raise(eAbilityTriggerType trigger) const;  // for its abilities and the other one's

    float PinHealth() const;    // below which it may be pinned
    bool PinsEarly() const;     // an ability of its own lets it pin sooner, and more easily
    int LastChanceNum() const;  // so often it may still get up when it is counted out
    void TakeLastChance() { --lastChances_; }

    static Event<const RingBlow&> OnBlow;

    struct Tally {  // for whoever measures
        int strikes = 0, parries = 0, charges = 0, cards = 0, guarded = 0, missed = 0;
        int held = 0, couldAnswer = 0, answered = 0, early = 0, done = 0, pins = 0, countOuts = 0, kickOuts = 0;
        int broken = 0;  // chains, by a press too early
        int stops = 0;   // charges of the other one's, by a blow
    } tally;

private:
    // --- moves
    void Begin(eButton button);
    Routine Strike(Card card);
    Routine Grip(eButton button);
    void AnnounceGrip();
    void EndAnnouncement();
    void ForgetPress();
    void LandIn(float seconds);
    void WindUp(float seconds);
    float DrawnBackFor() const;  // for so many seconds already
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
    float KeptFor(eButton button) const;  // a press that waits for its moment, in seconds
    float PaceTo(float lands, float since);
    double SeenSince(double began) const;
    eRingOutcome Land();
    eRingOutcome StandOpen(CharacterState blow);
    int FramesOpen() const;  // after that
    bool WouldTrade() const;
    bool YieldsToBlow() const;
    void Trade();
    bool HasJustLeapt() const;
    // --- being hit
    eRingOutcome Take(const Card& card, CharacterState blow, float factor);
    void Report(eRingOutcome outcome, bool isGrip, bool isEnder);
    bool HasGuardUp() const;
    eRingOutcome TakeOnGuard(const Card& card, CharacterState blow, float factor);
    void ReportGuarded(const Card& card);  // its own card, by a guard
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
    eButton wanted_ = eButton::MAX;  // pressed too early, it counts as soon as it can, if no blow comes between
    float wantedFor_ = 0, leastSeenFor_ = 0;
    bool hasWaited_ = false;  // that, until the other one could be touched
    int chain_ = 0, blows_ = 0, hits_ = 0, guardedInARow_ = 0;
    float hitStreakPercent_ = 0, hitStreakTimeOut_ = 0;  // its blows are harder by so much, for so many seconds
    Card playing_;
    bool hasLanded_ = false, isEnder_ = false;    // the blow of this moment; it ends the chain
    bool isBroken_ = false, wasStopped_ = false;  // the chain, by a hasty press; the blow, by a guard
    float landsIn_ = 0;                           // seconds until the blow lands
    double beganAt_ = 0;
    bool pressedBeforeHit_ = false;  // something was pressed before anybody could see that the blow hits
    bool followsBlow_ = false;       // what it does, out of one that hit
    bool isAnnounced_ = false;       // what it grips for
    bool mayFeint_ = false;          // whether it will
    bool isWindingUp_ = false;
    float sinceOpen_ = 9;              // he is seen to rise from it for a moment
    float sinceStood_ = 9;             // up from the floor
    float speed_ = 0, pushedFor_ = 0;  // metres a second, forwards
    int lastChances_ = 0;
    bool hasStaggered_ = false;  // once a fight
    float dazedFor_ = 0;         // by that or by an ability, for so many seconds: blows don't wake it
    bool wasFull_ = false;       // its energy, a step ago,
    float payable_ = 0;          // and the price of the dearest card that it could pay
    float pinMultiplier_ = 1;
};
