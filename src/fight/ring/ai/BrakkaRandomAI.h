#pragma once
#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "fight/ring/RingTypes.h"
#include "fight/ring/ai/OpponentBalance.h"
#include "fight/ring/ai/WeightMatrix.h"
#include "progression/ProgressionTypes.h"

class ControlsScript;
class RingExchange;
struct Card;
struct RingBlow;

// The opponent of a ring fight. By itself it does what its tables make likely where it stands; it answers what the
// other one begins, and what has become of its own blows, a moment later, as a person would. How often and how fast
// depends on its temper and on the difficulty.
class BrakkaRandomAI : public Component {
public:
    void UpdateAI();  // takes on the temper of its robot
    void EnableDisableAIDecision(bool enable) { m_enableAI = enable; }

    void Created() override;
    void Update() override;

private:
    void SetDifficulty(int percent);
    int InitialBehaviourDiffArcDifficulty() const;
    void CheckDifficultyArc();
    void BecomePerfect(float health);

    // --- by itself
    void TakeDecision();
    void AttemptDecisionForCustomType(eAiCustEnum situation, float delay);
    eMoveType Preferred(eMoveType move, eAiCustEnum situation);
    void ExecuteDecision(eMoveType move);
    void SetBlock(bool isParry);
    void StepBlock();

    // --- to what happens
    void OnBlow(const RingBlow& blow);
    void OnOwnBlow(const RingBlow& blow);
    void TakeDecisionForBlockSuccess(const RingBlow& blow);
    void WatchMoves();
    eMoveType AnswerTo(eMoveType row, bool isUnblockable);
    void TakeDecisionForCounterMove(const Card& card);
    void WatchHold();
    bool WantsToAnswer();

    // --- cards, and team mates
    bool ShouldTag();
    bool WantsCard();
    eButton getSpecialMove();
    void SpecialMoveCombo();
    eMoveType AbilityMove() const;

    const RingExchange& Exchange() const;
    void Plan(eMoveType move, float delay) { next_ = move, nextIn_ = delay; }

    Ref<ControlsScript> own_;
    engine::Random chance_{0};
    bool m_enableAI = true;
    eAiBalanceInfo behaviour_{};
    eAIDifficultyArc arc_{};  // how the difficulty changes with its health
    int firstDifficulty_ = 50;
    float blocksLess_ = 0;  // a synergy of the player's team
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
    float blockFor_ = 0;
    bool waitsToParry_ = false, stopSpam = false, spamExploitCheck = false;
    int blockHits = 0, stopped_ = 0, seenBlow_ = 0, repeats_ = 0;
    eMoveType seenRow_ = eMoveType::MAX;
    bool wasHolding_ = false, sawHold_ = false, wasInHold_ = false, sawTaunt_ = false;
    float answerIn_ = -1;
    int tags_ = 0;
    float currTagProb = 0;  // grows until it leaves for a team mate
};
