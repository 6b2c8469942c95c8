#pragma once
#include <array>
#include <deque>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "fight/ai/AIBalanceInfo.h"
#include "fight/ai/AITypes.h"
#include "fight/ai/Beat.h"
#include "fight/ai/Decision.h"
#include "fight/fighter/AnimationControllerObserver.h"

class NewAISettings;
struct FightSetup;
class Smartness;

// The computer player of one robot. It acts only through the robot's `AnimationController`: every decision period, and
// when the opponent attacks, it draws a choice from its tables into a queue, whose oldest entry it plays as soon as the
// robot is ready. It grows smarter while it lands attacks, and blocks and strikes back when one attack is repeated.
class NewAIController : public AnimationControllerObserver {
public:
    NewAIController();
    ~NewAIController() override;

    // --- set-up: the creator fills settingsArray, then calls these two; the tag manager says who has come in
    void SetDiffculty(int index);  // which settings: 0 normal, 1 practice
    int GetDifficulty() const { return settingsIndex; }
    void SetBehaviour(const FightSetup& fight);
    void AssignOpponent(AnimationController* controller);
    void AdjustAIForSynergies();
    void UpdateAIDataOnCheat();  // tunes anew for CurrentDifficulty
    const AIBalanceInfo& GetAIBalanceInfo() const { return m_balanceInfo; }

    // --- decisions
    bool IsLessonPartner() const;
    void ComeBackForMore();
    bool DontAct() const;
    bool HoldsBack() const;  // it begins no blow
    void PreemptAttack();    // plays the oldest queued choice
    bool TellsHowToBreakGuard() const;
    void MakeBehaviourDecision(bool force);

    // --- the answer to a repeated attack
    void ResetExploitControl();
    bool SeesAttack() const;    // nobody sees a blow in the moment in which it begins
    bool IsBlowComing() const;  // and it minds
    bool IsGuardInVain() const;
    bool MayGuard() const;
    bool RightMomentToBlock() const;
    bool RightMomentToAttack() const;
    bool UnderOppAbilityInfluence() const;

    // --- what the fighters report
    void StateSet(CharacterState state, AnimationController* objAC) override;
    void Collided() override { bCollidedWithRing = true; }
    void OnHitFrame(AnimationController* objAC) override;
    bool RipCondition() override { return RipOff(); }
    void CheckHitStatus(CharacterState newState) override;
    void ResetDecisions() override { MajorChoices.clear(); }

    void LetPlayerBegin();  // at a round's start
    void Enabled() override;
    void Disabled() override;
    void Update() override;

    bool isPlayer = false;
    std::array<Ptr<NewAISettings>, 2> settingsArray;
    int settingsIndex = 0;
    eRipOffLevel ripOffLevel = eRipOffLevel::Low;
    eRobotBehavior m_eRobotBehavior = eRobotBehavior::Agg;
    float AggressionPercentage = 75;  // chance of an aggressive decision
    float CurrentDifficulty = 0;      // percent
    float BlockHoldTime = 0;
    static inline bool m_player2_AI = true;  // off: opponents of the fights to come do nothing
    bool m_DisableAIDecision = !m_player2_AI;
    static inline Event<MajorChoice> OnChoice;
    static bool bPracticeModeFight;

private:
    Ref<AnimationController> Opponent() const;

    // set-up
    void SetDifficultyOfFight(const FightSetup& fight);
    void ReadTables();
    void WeighTables();
    void SeedDraws(unsigned seed);
    void SetTimings(float difficulty);
    void SetSpamThreshold(int playerLevel);
    void UpdateMatrixForSynergies(float share);
    static void UpdateDecisionsForSynergy(std::vector<Decision>& decisions, float share);
    void SmartnessChanged(int prevLevel, int currentLevel);

    // decisions
    static int AttackPosition(CharacterState state);  // its column in the tables; -1: no attack
    bool IsFightAboutToEnd() const;
    bool Chance(float easy, float hard);  // percent; half-way up it is a quarter of the way
    void SetEnvironmentVariables();
    int GetProbableRowIndex();
    int SituationRow() const;
    int RangeStep() const;
    MajorChoice ApproachChoice();
    void MakeMoveDecision(MajorChoice choice);
    MajorChoice Allowed(MajorChoice choice) const;  // what it does in its place
    void Act(MajorChoice choice);
    void SetState(CharacterState state);
    void AttemptMove(std::vector<Decision>& rows, int row);
    void Attack(int rowIndex);
    void LPComboAttack();
    void HPComboAttack();
    void CounterMoves();
    int GetCounterMoveRowIndex() const;
    void Block();
    void Unblock();
    void Forestall();
    static constexpr float BlowTakes = 0.9f, StaysOpen = 0.55f;  // seconds, the second one after a guard
    bool IsBlowDue(double within) const;
    void MoveForward();
    void MoveBackward();
    void LeapBack();
    void Dodge();
    void PerformSpecialMove(CharacterState specialState);
    bool HasToldSpecial();
    void LetGuardSpecial();
    bool IsSpecialTold() const;
    bool IsGuardedAnyway() const;
    void TakeBackSpecial();
    bool IsSpecialDue();
    bool SpecialMoveConditions();
    bool isSpecialMovePointsAchieved();
    CharacterState GetSpecialMove();
    CharacterState DrawSpecialMove(std::array<int, 3> weights);
    CharacterState UpdateSpecialStateWrespBattleguage(CharacterState candidate) const;
    void PerformQuickSpecial();
    void PerformQuickCounter();
    void PerformQuickMove();
    bool RipOff();
    Routine DelayedUnblockAfter(float delay);
    Routine UpdateForwardState();
    Routine UpdateBackwardState(float duration);
    Routine DelayedReaction();

    // reactions
    NewAIController* OtherAI() const;
    void OnCharacterStateChange(AnimationController* fighter, CharacterState oldState, CharacterState newState);
    void UpdateStateBuffer(CharacterState state);
    void StartWatching(CharacterState attack);
    void DrawSight();
    void Notice();
    void NoteHaste(bool isBlow);
    bool KnowsRow() const;
    void MayDecideToRiposte();
    void TellHowToBreakGuard();
    bool MayTrustGuard();
    bool TrustsGuard() const;
    bool HasNotSeenBreaker() const;
    void Riposte();
    void ShowBlow();
    void WatchForOpening();
    void ExpectSpecial();

    // guards
    void WatchGuard();
    void WatchOwnGuard();
    void LeaveGuard();
    void EndGuard(CharacterState next);
    static bool IsTaughtToGuard();
    bool FacesGuard() const;
    bool BreaksGuard();
    bool MeetsGuard();
    void WaitInTurn();
    bool WaitsInTurn() const;
    bool EndsWait();

    // the blow that no guard stops
    enum class Turbo { Comes, Waits, Feint };
    bool IsWaitedFor() const;
    void NoteAnswer(CharacterState answer);
    Turbo DrawTurbo();
    void BeginTurbo();
    void TellToStrikeFirst() const;
    void LeadTurbo();
    void EndFeint();

    void MayDecideToGuard();
    void FollowUp();
    void Watch(float seconds);  // it lets the opponent come
    void ScoreReaction(CharacterState state, bool success);
    bool DontReact() const;
    bool IsTagInProgress() const;

    // the answer to a repeated attack
    void CountSpam();
    bool IsHelpless() const;
    bool IsExploitInterrupted() const;
    void ResetExploitParams(float difficulty);
    void StrikeBack(bool isForestalling);
    Routine AttemptExploitBlock();
    Routine UnableToAttemptExploitControl();

    struct StateBuffer {
        CharacterState m_state;
        float m_weight;
    };

    NewAISettings* settings = nullptr;
    Ref<AnimationController> myAnimController;
    AIBalanceInfo m_balanceInfo;
    AIBehaviour behaviour;
    std::unique_ptr<Smartness> smartness;
    DecisionRandom aggRandomness{100};  // also for the behaviour draws
    bool bCollidedWithRing = false;
    bool GoAgg = true;
    float watchAtStart = 0, watchAfterSpecial = 0;
    double watchesTill = 0, strikesFrom = 0, toldSpecial = -Never;
    std::deque<MajorChoice> MajorChoices;  // oldest first
    CharacterState previousState{};        // the attack that the last choice began
    CharacterState m_objSpstate;           // the special move that it saves for
    float idleSince = 0, idleDuration = 0, reactionDelay = 0;
    float m_aiDifficultySynergyPercent = 0, m_aiBlockSynergyPercent = 0;
    int notAttackedSince = 0, showAggressivenessAfter = 0, hitCount = 0;
    std::array<StateBuffer, 7> bufferredStates;  // the opponent's last attacks, newest first
    float moveRepitationFactor = 0;

    bool goesOn = false;       // after its own light blow
    bool isAttentive = false;  // to the opponent's last attack
    bool ripostes = false;     // to a blow that has left the opponent open
    bool knowsOpening = false;
    double openedAt = 0, struckAt = 0;
    float sight = 0;
    CharacterState unnoticed{};  // the attack that has begun and that it can't have seen yet
    static constexpr double Never = 1e9;
    double attackBegan = 0, guardDecided = Never;  // the opponent's last attack, the own last guard
    bool wasFree = false;                          // when that attack began
    bool attemptingExpoiltControl = false;
    int blowsGuarded = 0;  // of its own, one after the other
    int ownGuards = 0;     // so too, until he is told how to break them
    double trustsGuardTill = -Never;
    bool trustsGuard = false;  // against the blow of this moment
    bool waitsToTell = false;  // of a special move, until the opponent can heed it
    float guardableFor = 0;    // since its word
    float hiding = 0;          // the share of the last seconds that the opponent has stood behind his guard
    bool seesGuard = false;
    double sawGuard = 0;                   // as it is
    double sawNoSpecial = 0;               // at hand
    float guardedFor = 0, loweredFor = 0;  // it itself, with nobody striking
    float unguardedFor = 0;                // he could guard
    float haste = 0.5f;                    // the share of his blows that have come at once
    bool expectsHaste = false;             // of the next one
    float quietFor = 0;                    // he has guarded, and nobody struck
    int blowsAwaited = 0;                  // its own, since he has struck of himself
    Turbo turbo = Turbo::Comes, nextTurbo = Turbo::Comes;
    double turboWaitsTill = 0;
    float struckFirstAfter = 0;  // seconds from the beginning of its last one; 0: never
    double guardsFrom = 0, waitsTill = 0;
    Beat beat;  // of the opponent's blows
    bool keepsBeat = false, meetsBlow = false;
    bool knowsSpecial = false;    // one has come between these blows
    CharacterState cachedPrev{};  // the opponent's attack that was counted last
    int attackReactionCount = 0, exploitSpamReactionCountThreshold = 2;
};
