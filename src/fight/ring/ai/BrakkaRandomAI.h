#pragma once
#include <algorithm>

#include "core/ProgressionTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "fight/ai/Habits.h"
#include "fight/ring/RingTypes.h"
#include "fight/ring/ai/OpponentBalance.h"
#include "fight/ring/ai/OpponentEyes.h"
#include "fight/ring/ai/WeightMatrix.h"

struct RobotStats;
class ControlsScript;
class RingExchange;
struct RingBlow;

// The AI opponent of a ring fight. It answers what it sees after a short delay, as a person would.
class BrakkaRandomAI : public Component {
    static constexpr float Acts = 0.1f;         // seconds that the AI allows for an answer, once it has seen an attack
    static constexpr float LearnsGuess = 0.4f;  // how quickly `strikesAtArm_` follows what the player does

public:
    void UpdateAI();
    void EnableDisableAIDecision(bool enable);
    int Difficulty() const { return int(difficulty_ * 100 + 0.5f); }

    void Created() override;
    void Update() override;

private:
    void MeetAnother();
    void SufferFrom(const RobotStats& other);
    void SetDifficulty(int percent);
    int InitialBehaviourDiffArcDifficulty() const;
    void CheckDifficultyArc();
    void BecomePerfect(float health);

    bool Staggers();
    void TakeDecision();
    void AttemptDecisionForCustomType(eAiCustEnum situation, float delay);
    bool FearsCard();
    bool IsWorth(eMoveType move);
    bool IsLetAlone() const;
    bool IsBehind() const;
    eMoveType Preferred(eMoveType move, eAiCustEnum situation);
    void ExecuteDecision(eMoveType move);
    void SetBlock(bool isParry);
    void StepBlock();
    bool IsCaught();

    void OnBlow(const RingBlow& blow);
    void OnOwnBlow(const RingBlow& blow);
    void LearnFromBrokenCharge();
    float ExpectsCharge() const;  // how surely the AI expects a charge, from 0 to 1
    void TakeDecisionForBlockSuccess(const RingBlow& blow);
    eMoveType StrikesBack();
    eMoveType AfterFeint();
    float Late() const;
    float Attention() const;                                       // how well the AI notices habits, from 0 to 1
    float Haste() const { return habits_.Haste() * Attention(); }  // the player attacks without thinking, from 0 to 1
    // From 0 to 1: the player acts without thinking, attacking or not.
    float Restlessness() const { return habits_.Restlessness() * Attention(); }
    // Chance that the AI waits in its guard for a hasty player, unless the player mostly charges or only waits.
    float Waits() const { return Haste() * (1 - habits_.Insists(eMoveType::CHARGE)) * (1 - Lurks()); }
    float Lurks() const { return std::clamp(2 * lurks_ - 1, 0.0f, 1.0f); }  // the player only waits, from 0 to 1
    float Mastery() const { return difficulty_ * difficulty_; }             // chance for what only a hard AI does
    void WatchMoves();
    void WatchTime(eRingRole before, const OpponentEyes::Look& now);
    float Readiness(const OpponentEyes::Look& seen) const;
    bool IsAnswer(eMoveType move) const;
    void Expect(eMoveType seen);
    void WatchFeints(eRingRole before, const OpponentEyes::Look& now);
    bool Foresee();
    bool Awaits();
    bool KnowsPattern() const { return pattern_.Sure() >= 1; }
    bool AwaitsAttack() const;  // waits in its guard for the next attack of a player who repeats a pattern
    void TakeDecisionForCounterMove(const OpponentEyes::Look& seen);
    eMoveType AgainstCharge(const OpponentEyes::Look& seen, float delay);
    void WatchHold();
    void WatchAnswers();
    eButton Answer() const;
    bool WantsToAnswer();
    float OfReversals(float OpponentBalanceInfo::*easy, float OpponentBalanceInfo::*hard) const;
    float AvoidsAnswers() const;  // chance to avoid a hold that the player could answer

    int ShouldTag();
    bool WantsCard();
    void WatchGauge();
    float ExpectsCard() const;  // how surely the AI expects a card of the player, from 0 to 1
    eButton getSpecialMove();
    void SpecialMoveCombo();
    void SetCharge();
    void Charge(bool letsGuess, bool isFeint);
    void StepFeint();
    bool IsCharged() const;
    bool WaitsInFeint() const;
    eMoveType AbilityMove() const;

    const RingExchange& Exchange() const;
    void Plan(eMoveType move, float delay) { next_ = move, nextIn_ = delay; }

    Ref<ControlsScript> own_, faced_;
    float rests_ = 0;  // seconds for which the AI does nothing after the player has changed robots
    engine::Random chance_{0};
    bool m_enableAI = true;
    eAiBalanceInfo behaviour_{};
    eAIDifficultyArc arc_{};    // how the difficulty changes with the AI's health
    int usualDifficulty_ = -1;  // percent, drawn when the AI first fights
    int ofHealth_ = 0;          // difficulty in percent, adjusted to the AI's health
    float easier_ = 0;          // share of the difficulty that a synergy of the player's team takes off
    // Share of the AI's guards and leaps against blows that a synergy of the player's team takes off.
    float blocksLess_ = 0;
    OpponentBalanceInfo m_balanceInfo;
    bool isPerfect_ = false;
    float difficulty_ = 0;  // 0 to 1
    MoveWeightMatrix m_weightMatrix;
    ReactionWeightMatrix m_WtMat;
    float Mix(float OpponentBalanceInfo::*easy, float OpponentBalanceInfo::*hard) const {
        return m_balanceInfo.*easy + (m_balanceInfo.*hard - m_balanceInfo.*easy) * difficulty_;
    }

    eMoveType next_ = eMoveType::MAX;  // the next planned move, which begins in `nextIn_` seconds
    float nextIn_ = 0, m_decisionTime = 0;
    eButton combo_ = eButton::MAX;
    double staggersAt_ = 0;
    // Seconds that both robots have been idle since the player's last move; below 0 after a step of the AI.
    float lull_ = 0;
    float blockFor_ = 0;
    int charge_ = 0;         // number of the player's last charge at the AI's guard
    bool isCaught_ = false;  // the AI overlooks the player's current charge at its guard
    bool waitsToParry_ = false, stopSpam = false;
    int blockHits = 0, stopped_ = 0;
    double offBalanceUntil_ = 0;
    OpponentEyes eyes_;
    OpponentHabits habits_;
    Habits pattern_{2, 0.5f};
    // When the AI last saw an attack begin that answered nothing, and what this was before a charge that is taken back.
    double attackSeen_ = -9, attackBefore_ = -9;
    eMoveType foreseen_ = eMoveType::MAX;
    double awaitsFrom_ = 0;  // when the AI begins to wait for the foreseen move, in the time of `awake_`
    double awake_ = 0;       // a clock that stands still during holds and on the floor, in seconds
    bool wasForeseen_ = false;
    // The AI charges; it expects the player to guard by the time that the charge lands.
    bool isCharging_ = false, isInGuard_ = false;
    int brokenCharges_ = 0;  // how many charges the AI still leaves out, because one was stopped
    int seenBlow_ = 0;
    bool comesWhileHelpless_ = false;  // the player's last attack began while the AI couldn't react
    float lurks_ = 0;                  // rises while the player stays behind the guard, falls when the player attacks
    float feintIn_ = -1;               // seconds until the AI takes its charge back; below 0: it doesn't
    double guessesTill_ = 0;           // until then, an attack of the player may be meant for the AI's charge
    bool hasFeinted_ = false;
    bool isGuessing_ = false;    // the player can't know whether the charge comes, and hasn't attacked yet
    float strikesAtArm_ = 0.5f;  // how often the player attacks when the AI draws its arm back, from 0 to 1
    double changedAt_ = 0;       // when the player began the current action
    eRingRole seenRole_{};
    bool wasHolding_ = false, sawHold_ = false, wasInHold_ = false;
    float answerIn_ = -1;
    bool mayBeAnswered_ = false;
    // How surely the player answers holds: 1 after an answer, less after each hold without one.
    float expectsAnswers_ = 0.5f;
    int payable_ = 0;  // how many cards the player can pay for
    double litUpAt_ = -9;
    bool isNearlyLit_ = false;  // one attack could bring the player the energy for another card
    float currTagProb = 0;      // chance to change robots, which grows until the AI does so
};
