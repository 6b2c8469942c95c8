#pragma once
#include <array>
#include <deque>
#include <memory>
#include <vector>

#include "core/AITypes.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "fight/ai/AIBalanceInfo.h"
#include "fight/ai/AIExploitControl.h"
#include "fight/ai/AIGuard.h"
#include "fight/ai/AIGuardBreaker.h"
#include "fight/ai/AIOtherGuard.h"
#include "fight/ai/AIRiposte.h"
#include "fight/ai/AISight.h"
#include "fight/ai/AISpecials.h"
#include "fight/ai/Decision.h"
#include "fight/fighter/AnimationControllerObserver.h"

class NewAISettings;
struct FightSetup;
class Smartness;

// The AI that plays one robot. It draws choices from its tables and queues them, and plays the oldest one as soon as
// the robot is ready. "The opponent" is the robot that this AI fights, in most fights the player's.
class NewAIController : public AnimationControllerObserver {
public:
    NewAIController();
    ~NewAIController() override;

    AISight sight{*this};
    AIGuard guard{*this};
    AIOtherGuard otherGuard{*this};
    AIRiposte riposte{*this};
    AIGuardBreaker breaker{*this};
    AISpecials specials{*this};
    AIExploitControl exploit{*this};

    void SetDiffculty(int index);  // 0: normal, 1: practice
    int GetDifficulty() const { return settingsIndex; }
    void SetBehaviour(const FightSetup& fight);
    void AssignOpponent(AnimationController* controller);
    void AdjustAIForSynergies();
    void UpdateAIDataOnCheat();  // applies `CurrentDifficulty` after it was changed
    const AIBalanceInfo& GetAIBalanceInfo() const { return m_balanceInfo; }

    bool IsLessonPartner() const;
    bool IsFightAboutToEnd() const;
    bool IsTagInProgress() const;
    bool UnderOppAbilityInfluence() const;
    bool DontAct() const;
    bool HoldsBack() const;
    // Draws with a chance in percent, from `easy` at difficulty 0 to `hard` at 100.
    bool Chance(float easy, float hard);
    void PreemptAttack();
    void MakeBehaviourDecision(bool force);
    void ResetExploitControl();

    // The column of this attack in the tables; -1 if it has none.
    static int AttackPosition(CharacterState state);
    void SetState(CharacterState state);
    void Attack(int rowIndex);
    void Block();
    Routine DelayedUnblockAfter(float delay);
    Routine AttemptExploitBlock();
    Routine UnableToAttemptExploitControl();
    void Forestall();
    void Dodge();
    void LeapBack();
    Routine UpdateBackwardState(float duration);
    void PerformQuickSpecial();
    void PerformQuickCounter();
    void PerformQuickMove();

    void StateSet(CharacterState state, AnimationController* objAC) override;
    void Collided() override { bCollidedWithRing = true; }
    void OnHitFrame(AnimationController* objAC) override;
    bool RipCondition() override { return RipOff(); }
    void CheckHitStatus(CharacterState newState) override;
    void ResetDecisions() override { MajorChoices.clear(); }

    void LetPlayerBegin();  // delays the AI's first attack of a round
    void Enabled() override;
    void Disabled() override;
    void Update() override;

    bool isPlayer = false;
    std::array<Ptr<NewAISettings>, 2> settingsArray;
    int settingsIndex = 0;
    NewAISettings* settings = nullptr;
    eRipOffLevel ripOffLevel = eRipOffLevel::Low;
    eRobotBehavior m_eRobotBehavior = eRobotBehavior::Agg;
    float AggressionPercentage = 75;  // chance of an aggressive decision
    float CurrentDifficulty = 0;      // percent
    float BlockHoldTime = 0;
    static inline bool m_player2_AI = true;  // false: the AI does nothing in fights that start from now on
    bool m_DisableAIDecision = !m_player2_AI;
    static inline Event<MajorChoice> OnChoice;
    static bool bPracticeModeFight;

    Ref<AnimationController> myAnimController;
    AIBalanceInfo m_balanceInfo;
    AIBehaviour behaviour;
    DecisionRandom aggRandomness{100};
    std::deque<MajorChoice> MajorChoices;  // queued choices, oldest first
    double struckAt = 0;

private:
    Ref<AnimationController> Opponent() const;

    void SetDifficultyOfFight(const FightSetup& fight);
    void ReadTables();
    void WeighTables();
    void SeedDraws(unsigned seed);
    void SetTimings(float difficulty);
    void UpdateMatrixForSynergies(float share);
    static void UpdateDecisionsForSynergy(std::vector<Decision>& decisions, float share);
    void SmartnessChanged(int prevLevel, int currentLevel);

    void ComeBackForMore();
    void SetEnvironmentVariables();
    int GetProbableRowIndex();
    int SituationRow() const;
    int RangeStep() const;
    MajorChoice ApproachChoice();
    void MakeMoveDecision(MajorChoice choice);
    MajorChoice Allowed(MajorChoice choice) const;
    void Act(MajorChoice choice);
    void AttemptMove(std::vector<Decision>& rows, int row, int columns);
    void LPComboAttack();
    void HPComboAttack();
    void CounterMoves();
    int GetCounterMoveRowIndex() const;
    void Unblock();
    void MoveForward();
    void MoveBackward();
    bool RipOff();
    Routine UpdateForwardState();
    Routine DelayedReaction();

    NewAIController* OtherAI() const;
    void OpponentHasBegun(CharacterState state);
    void OwnRobotHasBegun(CharacterState state);
    void OnCharacterStateChange(AnimationController* fighter, CharacterState oldState, CharacterState newState);
    void ShowBlow();
    void FollowUp();
    void Watch(float seconds);
    void ScoreReaction(CharacterState state, bool success);
    bool DontReact() const;

    std::unique_ptr<Smartness> smartness;
    float m_aiDifficultySynergyPercent = 0, m_aiBlockSynergyPercent = 0;
    float idleSince = 0, idleDuration = 0, reactionDelay = 0;
    float watchAtStart = 0, watchAfterSpecial = 0;
    double watchesTill = 0, strikesFrom = 0;

    bool GoAgg = true;
    bool goesOn = false;
    CharacterState previousState{};
    int notAttackedSince = 0, showAggressivenessAfter = 0, hitCount = 0;
    bool bCollidedWithRing = false;
};
