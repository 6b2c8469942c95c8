#include "fight/events/FightSoundEvents.h"
#include "fight/fighter/AnimationController.h"

// What the commentators hear of; who speaks decides whether a line fits.
void AnimationController::PlayCommentry(eCommentryTriggerConditions cond) {
    FightSoundEvents::OnCommentary(cond, playerNum);
}

void FighterCommentary::ResetForRound() {
    *this = {};
    T2T_Left_Lowercut_Counter = T2T_Right_Lowercut_Counter = T2T_Double_Uppercut_Counter = 1;
    T2T_Aggressive_Right_Punch_Counter = T2T_Powerful_Right_Hook_Counter = T2T_Powerful_Turbo_Counter = 1;
}
