#include "engine/base/Enum.h"
#include "engine/base/Log.h"
#include "fight/FightTypes.h"
#include "fight/ai/NewAIController.h"
#include "fight/fighter/AnimationController.h"

void NewAIController::PerformQuickSpecial() {
    Log::Debug("AI", "Performing PerformQuickSpecial");
    MajorChoices.push_back(MajorChoice::SPECIAL);
    PreemptAttack();
}
void NewAIController::PerformQuickCounter() {
    Log::Debug("AI", "Performing Quick Counter");
    MajorChoices.push_back(MajorChoice::COUNTER);
    PreemptAttack();
}
void NewAIController::PerformQuickMove() {
    Log::Debug("AI", "Performing QuickMove");
    SetEnvironmentVariables();
    MakeBehaviourDecision(true);
    PreemptAttack();
}

AnimationController& AIPart::Own() const { return *ai.myAnimController; }
Ref<AnimationController> AIPart::Opponent() const { return Own().Opponent(); }
const AIBalanceInfo& AIPart::Numbers() const { return ai.m_balanceInfo; }
bool AIPart::Chance(float easy, float hard) const { return ai.Chance(easy, hard); }
float AIPart::Share() const { return ai.aggRandomness.Share(); }
