#pragma once
#include <algorithm>

#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "fight/ring/RingTypes.h"
#include "fight/ring/ai/OpponentBalance.h"
#include "fight/ring/ai/OpponentEyes.h"
#include "fight/ring/ai/WeightMatrix.h"
#include "types/ProgressionTypes.h"

struct RobotStats;
class ControlsScript;
class RingExchange;
struct RingBlow;

// The opponent of a ring fight. By itself it does what its tables make likely where it stands; it answers what the
// other one begins, and what has become of its own blows, a moment later, as a person would. How often and how fast
// depends on its temper and on the difficulty.
class BrakkaRandomAI : public Component {
    static constexpr float Acts = 0.1f;         // seconds, after it has seen something
    static constexpr float LearnsGuess = 0.4f;  // from what the other one does when he can't know whether it charges

public:
    void UpdateAI();  // takes on the temper of its robot
    void EnableDisableAIDecision(bool enable);
    int Difficulty() const { return int(difficulty_ * 100 + 0.5f); }  // percent

    void Created() override;
    void Update() override;

private:
    void MeetAnother();
    void SufferFrom(const RobotStats& other);
    void SetDifficulty(int percent);
    int InitialBehaviourDiffArcDifficulty() const;
    void CheckDifficultyArc();
    void BecomePerfect(float health);

    // --- by itself
    bool Staggers();
    void TakeDecision();
    void AttemptDecisionForCustomType(eAiCustEnum situation, float delay);
    bool FearsCard();
    bool IsWorth(eMoveType move);
    bool IsLetAlone() const;  // the other one does nothing
    bool IsBehind() const;
    eMoveType Preferred(eMoveType move, eAiCustEnum situation);
    void ExecuteDecision(eMoveType move);
    void SetBlock(bool isParry);
    void StepBlock();
    bool IsCaught();

    // --- to what happens
    void OnBlow(const RingBlow& blow);
    void OnOwnBlow(const RingBlow& blow);
    void LearnFromBrokenCharge();
    float ExpectsCharge() const;  // from 0 to 1
    void TakeDecisionForBlockSuccess(const RingBlow& blow);
    eMoveType StrikesBack();
    eMoveType AfterFeint();
    float Late() const;                                                          // seconds until it has seen something
    float Attention() const;                                                     // to habits, from 0 to 1
    float Haste() const { return habits_.Haste() * Attention(); }                // of the other one, as it notices it
    float Restlessness() const { return habits_.Restlessness() * Attention(); }  // also of who doesn't attack
    // So often it waits in its guard for one who only presses on; not for a charge.
    float Waits() const { return Haste() * (1 - habits_.Insists(eMoveType::CHARGE)) * (1 - Lurks()); }
    float Lurks() const { return std::clamp(2 * lurks_ - 1, 0.0f, 1.0f); }  // the other one: he never comes by himself
    float Mastery() const { return difficulty_ * difficulty_; }             // for what hardly any but the hard ones do
    void WatchMoves();
    void WatchTime(eRingRole before, const OpponentEyes::Look& now);
    float Readiness(const OpponentEyes::Look& seen) const;
    void Expect(eMoveType seen);
    void WatchFeints(eRingRole before, const OpponentEyes::Look& now);
    bool Foresee();
    bool Awaits();  // what it has foreseen
    void TakeDecisionForCounterMove(const OpponentEyes::Look& seen);
    eMoveType AgainstCharge(const OpponentEyes::Look& seen, float delay);
    void WatchHold();
    void WatchAnswers();
    eButton Answer() const;
    bool WantsToAnswer();
    float OfReversals(float OpponentBalanceInfo::*easy, float OpponentBalanceInfo::*hard) const;
    float AvoidsAnswers() const;  // what the other one could answer, at that chance

    // --- cards, and team mates
    int ShouldTag();
    bool WantsCard();
    void WatchGauge();
    float ExpectsCard() const;  // of the other one's, from 0 to 1
    eButton getSpecialMove();
    void SpecialMoveCombo();
    void SetCharge();
    void Charge(bool letsGuess, bool isFeint);
    void StepFeint();
    bool IsCharged() const;
    bool WaitsInFeint() const;  // for the blow that was meant to stop its charge
    eMoveType AbilityMove() const;

    const RingExchange& Exchange() const;
    void Plan(eMoveType move, float delay) { next_ = move, nextIn_ = delay; }

    Ref<ControlsScript> own_, faced_;
    float rests_ = 0;  // seconds, after the other side has changed robots
    engine::Random chance_{0};
    bool m_enableAI = true;
    eAiBalanceInfo behaviour_{};
    eAIDifficultyArc arc_{};    // how the difficulty changes with its health
    int usualDifficulty_ = -1;  // percent, drawn when it first fights
    int ofHealth_ = 0;          // what its health has made of that
    float easier_ = 0;          // a synergy of the player's team; what the makers add is less by it, too
    float blocksLess_ = 0;      // a synergy of the player's team
    OpponentBalanceInfo m_balanceInfo;
    bool isPerfect_ = false;
    float difficulty_ = 0;  // 0 to 1
    MoveWeightMatrix m_weightMatrix;
    ReactionWeightMatrix m_WtMat;
    float Mix(float OpponentBalanceInfo::*easy, float OpponentBalanceInfo::*hard) const {
        return m_balanceInfo.*easy + (m_balanceInfo.*hard - m_balanceInfo.*easy) * difficulty_;
    }

    eMoveType next_ = eMoveType::MAX;  // what it is about to do, in so many seconds
    float nextIn_ = 0, m_decisionTime = 0;
    eButton combo_ = eButton::MAX;  // a card that follows the blow of this moment
    double staggersAt_ = 0;
    float lull_ = 0;  // seconds in which neither of both has moved
    float blockFor_ = 0;
    int charge_ = 0;         // that has come while he stood in his guard,
    bool isCaught_ = false;  // and that he overlooks
    bool waitsToParry_ = false, stopSpam = false;
    int blockHits = 0, stopped_ = 0;
    double offBalanceUntil_ = 0;
    OpponentEyes eyes_;
    OpponentHabits habits_;
    eMoveType foreseen_ = eMoveType::MAX;          // it is ready for what has not come yet,
    double awaitsFrom_ = 0;                        // from that moment on
    double awake_ = 0;                             // seconds of the fight so far in which it could stand and act
    bool wasForeseen_ = false;                     // what it has seen last
    bool isCharging_ = false, isInGuard_ = false;  // the other one will guard when it lands
    int brokenCharges_ = 0;                        // so often it does something else, since one was stopped
    int seenBlow_ = 0;
    bool comesWhileHelpless_ = false;  // that blow
    float lurks_ = 0;                  // grows until he comes
    float feintIn_ = -1;               // it takes its charge back
    double guessesTill_ = 0;           // until then his blow may be meant for that
    bool hasFeinted_ = false;          // the latest charge
    bool isGuessing_ = false;          // whether it comes: he has not struck yet
    float strikesAtArm_ = 0.5f;        // from 0 to 1: how often he does when he can't know
    double changedAt_ = 0;             // when the other one began what he does
    eRingRole seenRole_{};
    bool wasHolding_ = false, sawHold_ = false, wasInHold_ = false;
    float answerIn_ = -1;
    bool mayBeAnswered_ = false;
    float expectsAnswers_ = 0.5f;  // from 0 to 1, the more the later he has answered
    int payable_ = 0;              // cards of the other one's
    double litUpAt_ = -9;
    bool isNearlyLit_ = false;  // one of them
    float currTagProb = 0;      // grows until it leaves for a team mate
};
