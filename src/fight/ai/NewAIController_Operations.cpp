#include "engine/base/Enum.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"

// What others may ask of the AI or have it do, beside its own decisions.

// --- At once, past the decision timer

void NewAIController::PerformQuickSpecial() {
    MajorChoices.push_back(MajorChoice::SPECIAL);
    PreemptAttack();
}
void NewAIController::PerformQuickCounter() {
    MajorChoices.push_back(MajorChoice::COUNTER);
    PreemptAttack();
}
void NewAIController::PerformQuickMove() {
    SetEnvironmentVariables();
    MakeBehaviourDecision(true);
    PreemptAttack();
}

// --- What its parts know of it

AnimationController& AIPart::Own() const { return *ai.myAnimController; }
Ref<AnimationController> AIPart::Opponent() const { return Own().Opponent(); }
const AIBalanceInfo& AIPart::Numbers() const { return ai.m_balanceInfo; }
bool AIPart::Chance(float easy, float hard) const { return ai.Chance(easy, hard); }
float AIPart::Share() const { return ai.aggRandomness.Share(); }
