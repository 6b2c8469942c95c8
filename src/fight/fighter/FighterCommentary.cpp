#include "fight/fighter/AnimationController.h"
#include "ui/events/FightSoundEvents.h"

// Tells the commentators what has happened. They decide whether to say something.
void AnimationController::PlayCommentry(eCommentryTriggerConditions cond) {
    FightSoundEvents::OnCommentary(cond, playerNum);
}
