#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/ai/Smartness.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotCategory.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "ui/events/TutorialEvents.h"

namespace {

// The AI may attack a fallen robot so many seconds before that robot stands again, because the attack lands later.
constexpr float RisesSoon = 0.15f;
// An attack of the AI is visible for at least so many seconds before it lands: if the opponent can act, and if it
// can't.
constexpr float ShownSeconds = 0.3f, ShownToBusy = 0.27f;
constexpr int AttackCount = 10;
constexpr int LevelsPerBlock = NewAISettings::MAX_SMART_LEVEL;

// The moves that the columns of the attack and counter tables stand for.
constexpr CharacterState counterMoves[] = {CharacterState::LeftPunch,
                                           CharacterState::RightPunch,
                                           CharacterState::LeftLowercut,
                                           CharacterState::RightHook,
                                           CharacterState::RightLowercut,
                                           CharacterState::LeftUppercut,
                                           CharacterState::AggressiveRightPunch,
                                           CharacterState::PowerfulRightHook,
                                           CharacterState::DoubleUppercut,
                                           CharacterState::PowerfulTurbo,
                                           CharacterState::UpperBlock};

int PositionOf(CharacterState state, int count) {
    auto at = std::find(counterMoves, counterMoves + count, state);
    return at == counterMoves + count ? -1 : int(at - counterMoves);
}

// A special move has just ended, and the robots will be able to move in a moment.
bool IsBackFromScene(const AnimationController& robot) {
    return robot.IsInIdle() && robot.blows.IsStoppedByBlow() && robot.blows.hitStop < 0.1f;
}

bool IsBlow(MajorChoice choice) { return choice >= MajorChoice::LP && choice <= MajorChoice::SPECIAL; }

}  // namespace

int NewAIController::AttackPosition(CharacterState state) { return PositionOf(state, AttackCount); }

void NewAIController::Update() {
    if (!myAnimController || !Opponent() || GameStateMachine::State != ZELTGameState::Fight_With_AI ||
        IsFightAboutToEnd() || UnderOppAbilityInfluence())
        return;
    ShowBlow();
    breaker.Lead();
    if (sight.SeesAttack()) sight.Notice();
    otherGuard.Watch();
    guard.Watch();
    sight.ExpectSpecial();
    specials.LetGuard();
    specials.TakeBack();
    guard.TellHowToBreak();
    riposte.Watch();
    bool isOnGuard = !MajorChoices.empty() && MajorChoices.front() == MajorChoice::BLOCK && !IsLessonPartner();
    if (isOnGuard && !m_DisableAIDecision && IsBackFromScene(*myAnimController)) return Block();
    if (otherGuard.EndsWait()) return;
    if (watchAtStart > 0) Watch(std::exchange(watchAtStart, 0.0f));
    bool mayGoOn = goesOn && !m_DisableAIDecision;
    if (mayGoOn && myAnimController->blows.MayFlowOn() && !HoldsBack() && !specials.IsTold())
        return MakeMoveDecision(MajorChoice::LP);
    if (DontAct() || guard.IsTrusted()) return;
    if (IsLessonPartner()) return ComeBackForMore();
    if (riposte.isDue && Opponent()->blows.IsOpen() && !specials.IsTold()) return riposte.Strike();
    if (sight.IsGuardInVain()) return Forestall();
    if (myAnimController->IsInBlock() && sight.IsBlowComing()) return;
    if (specials.IsDue()) MajorChoices.assign(1, MajorChoice::SPECIAL);
    else if (sight.AwaitsBlow()) return Block();
    if (otherGuard.WaitsInTurn()) return;
    PreemptAttack();
    if (idleSince < idleDuration) {
        idleSince += Time::Delta();
        return;
    }
    idleSince = 0;
    SetEnvironmentVariables();
    MakeBehaviourDecision(false);
}

// Slows down an attack that would land too soon after its start for the opponent to see it.
void NewAIController::ShowBlow() {
    AnimationController& own = *myAnimController;
    float shown = Opponent()->MayBegin() ? ShownSeconds : ShownToBusy;
    float left = own.SecondsUntilHit(), missing = shown - float(Time::Now() - struckAt);
    if (own.IsInOffense() && left > 0 && missing > left) own.mechanimanimState->speed *= left / missing;
}

bool NewAIController::IsFightAboutToEnd() const {
    return myAnimController->IsGameAboutToGetOver() || Opponent()->IsGameAboutToGetOver();
}

// The AI is the player's partner in a tutorial, and neither attacks nor guards.
bool NewAIController::IsLessonPartner() const { return settingsIndex == 1 && TutorialEvents::Active(); }

// The player's attacks push the AI's robot back, so it returns into their reach.
void NewAIController::ComeBackForMore() {
    if (TutorialEvents::TutorialControlState() <= eTutorialControlState::DPAD) return;
    const RobotCategoryData* build = Opponent()->robotCategory;
    bool isInReach = build && build->IsMoveInRange(CharacterState::LeftPunch, Opponent()->footing.OpponentDistance());
    CharacterState wanted = isInReach ? CharacterState::Stance : CharacterState::Forward;
    if (myAnimController->state != wanted) SetState(wanted);
}

bool NewAIController::DontAct() const {
    const AnimationController &own = *myAnimController, &opponent = *Opponent();
    return m_DisableAIDecision || !Fight::Current().IsInRing() || !own.bIsReadyToAct || own.IsCharacterDead() ||
           own.IsCinematicAnimationPlaying() || opponent.IsCinematicAnimationPlaying() || own.IsAboutToDie() ||
           IsTagInProgress() || exploit.attemptingExpoiltControl;
}

// Whether the AI must not attack: before `strikesFrom`, and until an opponent that lies has almost got up.
bool NewAIController::HoldsBack() const {
    const AnimationController& opponent = *Opponent();
    if (Time::Now() < strikesFrom) return true;
    if (!opponent.IsDown() || opponent.bIsReadyToAct) return false;
    float left = opponent.Info(opponent.state)->animOverFrameTime - opponent.myMoveSet->GetCurrentAnimationTime();
    return opponent.state != CharacterState::GetUp || left > RisesSoon;
}

void NewAIController::PreemptAttack() {
    if (!MajorChoices.empty()) MakeMoveDecision(MajorChoices.front());
}

bool NewAIController::Chance(float easy, float hard) {
    float d = CurrentDifficulty / 100;
    return aggRandomness.Share() * 100 < std::lerp(easy, hard, d * d);
}

void NewAIController::SetEnvironmentVariables() {
    GoAgg = float(aggRandomness.Range(0, 101)) < AggressionPercentage && Time::Now() >= watchesTill;
}

void NewAIController::MakeBehaviourDecision(bool force) {
    if (exploit.attemptingExpoiltControl && !force) return;
    if (int(MajorChoices.size()) > smartness->DecisionsRemembered()) return;
    eTutorial step = TutorialEvents::Tutorial();
    if (step == eTutorial::GAMEPLAY_2 || step == eTutorial::GAMEPLAY_3) GoAgg = true;
    m_eRobotBehavior = GoAgg ? eRobotBehavior::Agg : eRobotBehavior::Def;

    MajorChoice choice = MajorChoice::NONE;
    bool punchesOnly =
        step == eTutorial::GAMEPLAY_1 && TutorialEvents::TutorialControlState() == eTutorialControlState::BLOCKBUTTON;
    if (punchesOnly) {
        choice = myAnimController->footing.IsCloseRange() ? MajorChoice::LP : MajorChoice::MOVE_FORWARD;
    } else if (myAnimController->footing.IsOutOfRange()) {
        choice = ApproachChoice();
    } else {
        auto& table = GoAgg ? settings->AggressiveDecisions : settings->DefensiveDecisions;
        std::size_t row = std::size_t(GetProbableRowIndex());
        if (row < table.size()) choice = table[row].GetProbableChoice();
    }
    if (choice != MajorChoice::NONE) MajorChoices.push_back(choice);
}

MajorChoice NewAIController::ApproachChoice() {
    if (TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1 &&
        TutorialEvents::TutorialControlState() != eTutorialControlState::BLOCKBUTTON)
        return MajorChoice::NONE;
    return aggRandomness.Range(0, 100) < 81 ? MajorChoice::MOVE_FORWARD : MajorChoice::DASH_FORWARD;
}

// A behaviour table has 150 rows: 75 without a special move ready, and 75 with one. Each half has 15 situations of five
// rows, one for each level of smartness.
int NewAIController::GetProbableRowIndex() {
    int special = specials.SpecialMoveConditions() ? 75 : 0;
    if (notAttackedSince == 0 && showAggressivenessAfter == 0)
        showAggressivenessAfter = aggRandomness.Range(int(settings->ShowAggressivenessAfterMinMax.x),
                                                      int(settings->ShowAggressivenessAfterMinMax.y));
    return special + SituationRow() + smartness->Level();
}

int NewAIController::RangeStep() const {
    return myAnimController->footing.IsMediumRange() ? 1 : myAnimController->footing.IsFarRange() ? 2 : 0;
}

int NewAIController::SituationRow() const {
    static constexpr int rows[][3] = {{0, 5, 10},   {10, 10, 15},   // the opponent's light attack will hit; will miss
                                      {20, 25, 30}, {35, 35, 40},   // the opponent's heavy attack will hit; will miss
                                      {45, 50, 55}, {60, 65, 70}};  // the opponent blocks; does anything else
    const AnimationController& opponent = *Opponent();
    int situation = 5;
    if (opponent.isGoingToAttack && sight.SeesAttack())
        situation = (opponent.IsInLPAttack() ? 0 : 2) + (opponent.footing.AttackWillHit() ? 0 : 1);
    else if (otherGuard.isUp) situation = 4;
    return rows[situation][RangeStep()];
}

void NewAIController::MakeMoveDecision(MajorChoice choice) {
    if (GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
    if (m_DisableAIDecision || myAnimController->IsGameAboutToGetOver()) return MajorChoices.clear();
    Act(choice);
    if (auto at = std::find(MajorChoices.begin(), MajorChoices.end(), choice); at != MajorChoices.end())
        MajorChoices.erase(at);
    bool hasAttacked = AttackPosition(myAnimController->state) >= 0;
    previousState = hasAttacked ? myAnimController->state : CharacterState::None;
}

MajorChoice NewAIController::Allowed(MajorChoice choice) const {
    if (!IsBlow(choice)) return choice;
    bool isTold = specials.IsTold();
    if (HoldsBack() || (isTold && choice != MajorChoice::SPECIAL)) return MajorChoice::IDLE;
    if (isTold) return choice;
    return sight.AwaitsBlow() ? MajorChoice::BLOCK : choice;
}

void NewAIController::Act(MajorChoice choice) {
    choice = Allowed(choice);
    OnChoice(choice);
    goesOn = false;
    bool isCombo = previousState != CharacterState::None;
    bool isPlain = IsBlow(choice) && choice != MajorChoice::SPECIAL;
    if (isPlain && otherGuard.Meet()) return;
    if (IsBlow(choice)) {
        notAttackedSince = 0;
    } else if (choice != MajorChoice::DASH_FORWARD) {
        ++notAttackedSince;
    }
    switch (choice) {
        case MajorChoice::LP:
            return isCombo ? LPComboAttack() : Attack(0);
        case MajorChoice::HP_MID:
            return isCombo ? HPComboAttack() : Attack(1);
        case MajorChoice::HP_FAR:
            return Attack(2);
        case MajorChoice::COUNTER:
            return CounterMoves();
        case MajorChoice::SPECIAL:
            return specials.PerformSpecialMove(specials.m_objSpstate);
        case MajorChoice::BLOCK:
            return Block();
        case MajorChoice::DASH_FORWARD:
            return SetState(CharacterState::DashForward);
        case MajorChoice::DASH_BACKWARD:
            return LeapBack();
        case MajorChoice::MOVE_FORWARD:
            return MoveForward();
        case MajorChoice::MOVE_BACKWARD:
            return MoveBackward();
        case MajorChoice::IDLE:
            return SetState(CharacterState::Stance);
        case MajorChoice::SIDE_STEP:
            return Dodge();
        default:
            return;
    }
}

void NewAIController::SetState(CharacterState state) { myAnimController->SetState(state, 0.1f); }

// Leaping back from an attack that the AI can't have seen yet would look as if it read the player's buttons.
void NewAIController::LeapBack() {
    if (!Opponent()->IsInOffense() || sight.SeesAttack()) SetState(CharacterState::DashBackward);
}

void NewAIController::AttemptMove(std::vector<Decision>& rows, int row, int columns) {
    if (row < 0 || std::size_t(row) >= rows.size()) return;
    int move = int(rows[std::size_t(row)].GetProbableChoice());
    if (move < 0 || move >= columns) return;
    if (counterMoves[move] == CharacterState::UpperBlock) Block();
    else SetState(counterMoves[move]);
}

void NewAIController::Attack(int rowIndex) { AttemptMove(settings->AttackChoicesLP_HP_HPFar, rowIndex, AttackCount); }
void NewAIController::LPComboAttack() {
    AttemptMove(settings->LPComboAttackChoices, AttackPosition(previousState), AttackCount);
}
void NewAIController::HPComboAttack() {
    AttemptMove(settings->HPComboAttackChoices, AttackPosition(previousState), AttackCount);
}
void NewAIController::CounterMoves() {
    AttemptMove(settings->AttackChoicesCounterMove, GetCounterMoveRowIndex(), int(std::size(counterMoves)));
}

// -1 if the table has no rows for the opponent's state, or if the AI hasn't seen that attack yet.
int NewAIController::GetCounterMoveRowIndex() const {
    int move = PositionOf(Opponent()->state, int(std::size(counterMoves)));
    if (Opponent()->IsInOffense() && !sight.SeesAttack()) move = -1;
    return move < 0 ? -1 : (move * 3 + RangeStep()) * LevelsPerBlock + smartness->Level();
}

void NewAIController::Block() {
    bool isFree =
        myAnimController->bIsReadyToAct || myAnimController->blows.MayFlowOn() || IsBackFromScene(*myAnimController);
    bool isLowered = Time::Now() < guard.risesFrom;
    if (!isFree || !guard.MayGuard() || isLowered) return;
    if (myAnimController->IsInBlock() || myAnimController->IsInBlockReaction()) return;
    SetState(CharacterState::UpperBlock);
    MajorChoices.clear();
    if (!exploit.attemptingExpoiltControl) StartRoutine("DelayedUnblockAfter", DelayedUnblockAfter(BlockHoldTime));
}

// Answers an attack that no guard stops: by a quick attack, or in the last moment by a dodge.
void NewAIController::Forestall() {
    float left = Opponent()->SecondsUntilHit();
    if (left > 0.3f) Attack(0);
    else if (left > 0 && left < 0.15f && !myAnimController->IsInDodge()) Dodge();
}

// While the AI expects an attack, it keeps its guard up after the delay, too.
Routine NewAIController::DelayedUnblockAfter(float delay) {
    for (; delay > 0 || guard.IsTrusted() || sight.HasNotSeenBreaker() ||
           (sight.IsBlowComing() && !sight.IsGuardInVain()) || sight.AwaitsBlow();
         delay -= Time::Delta())
        co_await NextFrame();
    if (myAnimController->IsInBlock()) Unblock();
}

void NewAIController::Unblock() {
    bool isGuided = TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1;
    if (!exploit.attemptingExpoiltControl && !myAnimController->IsAboutToDie() && !isGuided) PerformQuickCounter();
}

void NewAIController::MoveForward() {
    if (myAnimController->footing.IsCloseRange()) return SetState(CharacterState::Stance);
    if (myAnimController->state == CharacterState::Forward) return;
    SetState(CharacterState::Forward);
    StartRoutine("UpdateForwardState", UpdateForwardState());
}

Routine NewAIController::UpdateForwardState() {
    while (!myAnimController->footing.IsCloseRange() && !sight.SeesAttack()) co_await NextFrame();
    if (myAnimController->state == CharacterState::Forward && TutorialEvents::Tutorial() != eTutorial::GAMEPLAY_1)
        MakeBehaviourDecision(false);
}

void NewAIController::MoveBackward() {
    AnimationController& own = *myAnimController;
    if (own.state == CharacterState::Backward || own.footing.IsOutOfRange() || own.footing.isRobotCollidingRing) return;
    float hold = settings->MoveAwayHoldMinMax.x + settings->MoveAwayHoldMinMax.y * aggRandomness.Share();
    SetState(CharacterState::Backward);
    StartRoutine("UpdateBackwardState", UpdateBackwardState(hold));
}

Routine NewAIController::UpdateBackwardState(float duration) {
    while (!myAnimController->footing.IsOutOfRange() && !myAnimController->footing.isRobotCollidingRing &&
           duration > 0) {
        duration -= Time::Delta();
        co_await NextFrame();
    }
    if (myAnimController->state == CharacterState::Backward) SetState(CharacterState::Stance);
}

// Dodges to the left if the opponent's right arm strikes, and to the right if the left arm does.
void NewAIController::Dodge() {
    if (!guard.MayGuard()) return;
    CharacterState side;
    switch (Opponent()->state) {
        case CharacterState::RightPunch:
        case CharacterState::RightHook:
        case CharacterState::RightLowercut:
        case CharacterState::AggressiveRightPunch:
        case CharacterState::PowerfulRightHook:
            side = CharacterState::DodgeLeft;
            break;
        case CharacterState::LeftPunch:
        case CharacterState::LeftUppercut:
        case CharacterState::LeftLowercut:
            side = CharacterState::DodgeRight;
            break;
        default:
            side = Random::Game.Range(0, 10) >= 6 ? CharacterState::DodgeLeft : CharacterState::DodgeRight;
    }
    SetState(side);
    myAnimController->DecDCounter();
}

bool NewAIController::RipOff() {
    if (Random::Game.Value() * 100 > settings->RipOffProbabilities.at(std::size_t(ripOffLevel))) return false;
    myAnimController->ending.PerformRipOffOnQTESuccess(false);
    return true;
}
