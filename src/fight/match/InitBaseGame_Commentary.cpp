#include "fight/events/FightSoundEvents.h"
#include "fight/match/InitBaseGame.h"

// --- What the commentators hear of. The audio side decides whether a line fits and plays it.

void InitBaseGame::PlayMatchStartCommentry(eCommentryTriggerConditions condition) {
    FightSoundEvents::OnCommentary(condition, 0);
}

void InitBaseGame::PlayAbilityVO(const std::string& key, float delay) { FightSoundEvents::OnPlayVO(key, delay); }
