#pragma once
#include <cstdint>

#include "fight/fighter/FighterPart.h"

struct Blow;
enum class CharacterState : int;

class Blows : public FighterPart {
public:
    using FighterPart::FighterPart;

    static void ExchangeBlows(AnimationController& first, AnimationController& second);
    void StrikeIfDue();
    // The state in which this robot attacks. If both robots hit each other at the same moment, `state` is a reaction
    // already.
    CharacterState BlowState() const;
    void AnnounceGuardBreaker() const;
    void HoldBack();            // delays the robot's guard breaker
    void LetGo(float charged);  // ends the delay: the robot jumps, and does `charged` times the damage
    void StopInBlow(float seconds);
    bool IsStoppedByBlow() const { return hitStop > 0; }
    // The robot can't act yet, because its attack was guarded, or because a heavy attack or a special move has missed.
    bool IsOpen() const;
    // Seconds for which this robot's guard has been visible without a break.
    float GuardSeen() const { return guardSeen; }
    bool IsOpenForLong() const;  // the robot is open for so long that a press for an attack or a leap is ignored
    bool IsVulnerable() const;   // attacks other than special moves do double damage to the robot
    // Seconds until a raised guard can be seen, and for which a guard still counts after it was lowered.
    static constexpr float GuardRises = 0.07f, GuardSinks = 0.04f;
    bool HasGuardUp() const;
    static constexpr float MessageSeconds = 0.6f;
    void StepGuard();
    void StepJump();
    void StandOpen(float seconds);
    void AnnounceOpen();
    // Called when the opponent's attack begins. If this robot is open, it may stay so until the attack lands.
    void AwaitAnswer();
    bool MayGuardOpen() const;
    // Whether a light attack or the guard may follow this robot's light attack now.
    bool MayFlowOn() const;
    bool MayFlowIntoSpecial() const;  // whether a special move may follow an attack that has landed
    bool MayFlowInto(CharacterState blow) const;

    Blow OfStrength(CharacterState move, float strength) const;
    void BeCountered(CharacterState reaction);
    // ReportHit and ReportMiss trigger abilities of both robots.
    void ReportHit(CharacterState blow);
    void SeeFirstHit();
    void ReportMiss(CharacterState blow);

    float ComboDamageFactor() const;  // factor on the damage that this robot takes; falls with each hit of a combo

    bool CanHitSuccessively() const { return hitSuccessCount < maxHitSuccess; }
    void LetsDoSuccessiveHits() { hitSuccessCount = 0; }
    void DontLetSuccessiveHits() { hitSuccessCount = maxHitSuccess; }
    void SetSuccessiveHitLimit(int limit) { maxHitSuccess = limit; }
    void SetHitSuccessionDelay(float seconds) { delayAfterSuccessiveHits = seconds; }
    bool IsPausing();  // an AI's robot pauses after every few hits that it lands
    void IncrementMyComboCount();
    void ResetMyComboHitCounter() { comboCounter = 0; }
    void CheckForComboHit() const;
    void ResetForRound();

    std::int16_t comboCounter = 0;  // hits landed in a row
    int maxHitSuccess = 0;
    float delayAfterSuccessiveHits = 0;
    float hitStop = 0;  // seconds for which the robot stands still, after a hit or a special move
    bool hasLanded = false;
    bool isOpen = false;  // the robot's last attack failed; see `IsOpen`
    bool isHeldBack = false;
    float charge = 0;          // factor on the damage of a guard breaker that was delayed; otherwise 0
    bool isBraced = false;     // attacks that a guard can stop don't stop this robot's guard breaker
    bool leavesGuard = false;  // the opponent may guard this attack, even if it can't act yet after its own
    bool endsCombo = false;    // the robot's heavy attack follows the third hit of a combo
    // The robot was guarding or would have taken double damage until the current state began.
    bool wasVulnerable = false;
    // Game time until which a guard counts that was lowered, or pressed while the robot was busy.
    double guardsTill = 0;
    double landsAt = 0;  // game time at which a delayed guard breaker is to hit
    int hitsInARow = 0;  // hits taken since the robot could last act
    int NoOfSucessfullHit = 0;
    int turbosTaken = 0;          // guard breakers taken in the whole fight
    bool PerfectKO = true;        // in a fight of one round: the robot has taken no hit
    bool FlawLessVictory = true;  // in a fight of one round: the robot has taken no hit, and guarded none
    float prevFrameRenderAnimTime = 0;
    static inline bool m_isFirstHitDone = false;

private:
    static void MeetAtOnce(AnimationController& first, AnimationController& second);
    static void RecoverTogether(AnimationController& first, AnimationController& second);
    bool HasReachedHitFrame() const;
    bool CheckForHitFrame();
    void DealBlow();
    bool IsInReach(CharacterState move);
    // The state in which the robot takes the opponent's attack. None: the attack goes past it.
    CharacterState CollisionDetection() const;
    bool ReactTo(CharacterState attack);
    bool Endure(CharacterState attack);
    void Hurt(CharacterState move);
    Blow WorkOut(CharacterState move) const;
    void StopAtGuard(CharacterState move);
    void GainEnergy(const Blow& blow);
    void LandHit(CharacterState move, bool isCounter);
    void CheckHitSuccess(CharacterState move);
    void CountCombo();
    void StandOpen(CharacterState move);
    void SayWhyMissed(bool isInReach) const;
    bool IsGuardSinking() const;
    bool MayContinueAfter(int mostHits) const;

    CharacterState strikingState{};
    bool isOpenUnannounced = false;
    // While this robot is open: `AwaitAnswer` waits for an attack on it that begins until `answerableUntil`, and an
    // attack that lands until `doubleDamageUntil` does double damage.
    double answerableUntil = 0, doubleDamageUntil = 0;
    float guardSeen = 0;  // seconds for which the robot's guard has been visible
    int hitSuccessCount = 0;
    float hitSuccessSince = 0;
};
