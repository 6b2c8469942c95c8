#include "engine/base/Enum.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/ai/Smartness.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"

// What others may ask of the AI or have it do, beside its own decisions.

// --- At once, past the decision timer

void NewAIController::PerformQuickSpecial() {
    GoAgg = true;
    MajorChoices.push_back(MajorChoice::SPECIAL);
    PreemptAttack();
}
void NewAIController::PerformQuickCounter() {
    GoAgg = true;
    MajorChoices.push_back(MajorChoice::COUNTER);
    PreemptAttack();
}
void NewAIController::PerformQuickMove() {
    SetEnvironmentVariables();
    MakeBehaviourDecision(true);
    PreemptAttack();
}

void NewAIController::PerformQuickAggressiveMove() {
    GoAgg = true;
    MakeBehaviourDecision(true);
    PreemptAttack();
}
void NewAIController::PerformQuickDefensiveMove() {
    GoAgg = false;
    MakeBehaviourDecision(true);
    PreemptAttack();
}

void NewAIController::CorneredCounterMoves() {
    AttemptMove(settings->CorneredCounterDecisions, GetCounterMoveRowIndex());
}

// --- Choices that have become pointless

void NewAIController::DropOldestChoice() {
    if (!MajorChoices.empty()) MajorChoices.pop_front();
}
void NewAIController::ValidateInMinRangeMove(eRobotBehavior, MajorChoice choice) {
    if (choice == MajorChoice::MOVE_FORWARD || choice == MajorChoice::DASH_FORWARD) DropOldestChoice();
}
void NewAIController::ValidateOutOfRangeMove(eRobotBehavior behavior, MajorChoice choice) {
    using enum MajorChoice;
    if (smartness->Level() != 0) return;
    bool isShort = choice == LP || choice == HP_MID || choice == COUNTER || choice == SPECIAL;
    bool isTimid = choice == BLOCK || choice == DASH_BACKWARD || choice == MOVE_BACKWARD || choice == IDLE;
    bool isAggressive = behavior == eRobotBehavior::Agg;
    if ((isShort && (isAggressive || behavior == eRobotBehavior::Def)) || (isTimid && isAggressive)) DropOldestChoice();
}

void NewAIController::UpdateForwardMovement() {
    bool isThere = myAnimController->IsCloseRange() || bOpponentAttacking;
    if (myAnimController->state == CharacterState::Forward && isThere) SetState(CharacterState::Stance);
}
void NewAIController::UpdateBackwardMovement() {
    bool isFree = !myAnimController->IsOutOfRange() && !bCollidedWithRing;
    if (oppAnimController->state != CharacterState::Backward || isFree) return;
    SetState(CharacterState::Stance);
    bCollidedWithRing = false;
}

// --- Queries

bool NewAIController::IsInCloseRange() const { return myAnimController->IsCloseRange(); }
bool NewAIController::IsInMediumRange() const { return myAnimController->IsMediumRange(); }
bool NewAIController::IsInFarRange() const { return myAnimController->IsFarRange(); }
bool NewAIController::IsOutOfRange() const { return myAnimController->IsOutOfRange(); }

bool NewAIController::IsChoiceOffensive(MajorChoice choice) {
    return (choice >= MajorChoice::LP && choice <= MajorChoice::SPECIAL) || choice == MajorChoice::DASH_FORWARD ||
           choice == MajorChoice::MOVE_BACKWARD;
}

bool NewAIController::IsInAggressiveMode() const {
    bool isStrong =
        myAnimController->m_HealthManager->m_CurrentHealth >= oppAnimController->m_HealthManager->m_FullHealth / 2;
    switch (m_eRobotBehavior) {
        case eRobotBehavior::Def:
            return false;
        case eRobotBehavior::AggDef:
            return isStrong;
        case eRobotBehavior::DefAgg:
            return !isStrong;
        default:
            return true;
    }
}
