#pragma once
#include <cstdint>

#include "fight/fighter/FighterPart.h"

enum class CharacterState : int;

// A fighter's attacks: when they hit, what they do to the other one, and what he has to take himself.
class Blows : public FighterPart {
public:
    using FighterPart::FighterPart;

    // A step of two fighters: whose blow is due.
    static void ExchangeBlows(AnimationController& first, AnimationController& second);
    void CheckForHitFrame();
    CharacterState BlowState() const;   // the attack that hits now, though its robot may be hit itself by then
    void AnnounceGuardBreaker() const;  // at the start of one
    void HoldBack();                    // crouched, before it jumps
    void LetGo(float charged);          // then it jumps, and the screen says so
    bool Endure(CharacterState blow);   // takes it without being stopped; false if it can't
    void StopInBlow(float seconds);     // both robots
    bool IsStoppedByBlow() const { return hitStop > 0; }
    bool IsOpen() const;                           // its blow was guarded, or a heavy one missed: a quick answer lands
    float GuardSeen() const { return guardSeen; }  // for how long, through all that it has stopped
    bool IsOpenForLong() const;                    // a blow pressed now would come when nobody expects it any more
    bool IsUnguarded() const;                      // a hit costs it more
    // What stops a blow is seen: the player's blow waits until an opponent's arms are up, and who has just let go of
    // his guard is still behind it.
    static constexpr float GuardRises = 0.07f, GuardSinks = 0.04f;  // seconds
    bool HasGuardUp() const;
    // Seconds for which it is told what has become of it: a longer text would still stand there at the next ones.
    static constexpr float IsTold = 0.6f;
    void StepGuard();
    void StepJump();
    void StandOpen(float seconds);
    void SayOpen();      // when it is time to, and until when an answer may begin
    void AwaitAnswer();  // the other one has begun a blow
    bool MayGuardOpen() const;
    // A light blow that has landed may go over into another blow before its end.
    bool MayFlowOn() const;
    bool MayFlowIntoSpecial() const;  // also a heavy one
    bool MayFlowInto(CharacterState blow) const;

    // After a change of state: what the opponent's blow costs it.
    void UpdateHealthAndBGWhenReactionSet();
    void BeCountered(CharacterState reaction);
    // What it has struck starts abilities of both sides.
    void ReportHit(CharacterState blow);
    void SeeFirstHit();  // announced once in a fight
    void ReportMiss(CharacterState blow);
    void TakeBlow(float damage, bool isBlocked);

    float LeftInARow() const;  // of what the last of the hits that it has taken in a row does alone

    bool CanHitSuccessively() const { return hitSuccessCount < maxHitSuccess; }
    void LetsDoSuccessiveHits() { hitSuccessCount = 0; }
    void DontLetSuccessiveHits() { hitSuccessCount = maxHitSuccess; }
    void SetSuccessiveHitLimit(int limit) { maxHitSuccess = limit; }
    void SetHitSuccessionDelay(float seconds) { delayAfterSuccessiveHits = seconds; }
    bool IsPausing();  // after a run of hits
    void IncrementMyComboCount();
    void ResetMyComboHitCounter() { comboCounter = 0; }
    void CheckForComboHit() const;
    void ResetForRound();

    std::int16_t comboCounter = 0;  // hits landed in a row
    int maxHitSuccess = 0;
    float delayAfterSuccessiveHits = 0;
    float hitStop = 0;          // seconds for which it stands still in a blow that has just landed
    bool hasLanded = false;     // the blow of this state
    bool isOpen = false;        // because of it
    bool isHeldBack = false;    // until it is let go
    float charge = 0;           // since then: it hurts so much more
    bool isBraced = false;      // no quick blow stops it
    bool leavesGuard = false;   // also who stands open may guard it, if he has asked for that in time
    bool endsRow = false;       // a heavy one, after as many light ones as may follow each other
    bool wasUnguarded = false;  // until this state
    double guardsTill = 0, landsAt = 0;
    int hitsInARow = 0;  // taken since it could act last
    int NoOfSucessfullHit = 0;
    int turbosTaken = 0;                          // in the whole fight
    bool PerfectKO = true;                        // it has taken no hit
    bool FlawLessVictory = true;                  // nor blocked one
    float prevFrameRenderAnimTime = 0;            // in its clip, at the last step
    static inline bool m_isFirstHitDone = false;  // the fight's first hit has been announced

private:
    static void MeetAtOnce(AnimationController& first, AnimationController& second);
    static void RecoverTogether(AnimationController& first, AnimationController& second);
    bool HasReachedHitFrame() const;
    bool IsBlowInReach();
    void DealBlow(bool isInReach);
    void LandHit(bool isCounter);
    void CheckHitSuccess();
    void CountCombo();
    void StandOpen();
    void SayWhyMissed(bool isInReach) const;
    void TakeBlocked(AnimationController& attacker);
    void TakeHit(AnimationController& attacker);
    void UpdateBGPNormal();
    bool IsStillCrossed() const;
    bool GoesOnAfter(int mostHits) const;

    CharacterState strikingState{};  // the attack whose blow is being dealt
    bool isOpenUntold = false;
    double answerableTill = 0, paysTill = 0;  // a blow that begins, and one that lands
    float guardSeen = 0;                      // seconds
    int hitSuccessCount = 0;
    float hitSuccessSince = 0;
};
