#include "fight/fighter/AnimationController.h"
#include "ui/events/FightSoundEvents.h"

// What the commentators hear of; who speaks decides whether a line fits.
void AnimationController::PlayCommentry(eCommentryTriggerConditions cond) {
    FightSoundEvents::OnCommentary(cond, playerNum);
}
