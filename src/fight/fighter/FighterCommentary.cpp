#include "fight/events/FightSoundEvents.h"
#include "fight/fighter/AnimationController.h"

// What the commentators hear of; who speaks decides whether a line fits.
void AnimationController::PlayCommentry(eCommentryTriggerConditions cond) {
    FightSoundEvents::OnCommentary(cond, playerNum);
}
