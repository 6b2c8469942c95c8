#include "fight/match/FightSetup.h"

#include "config/GameVariables.h"
#include "fight/FightTypes.h"

int FightSetup::ComputeAIDifficulty(float synergy) const {
    if (!fitted) return aiDifficulty;
    return fitted->Compute(GameVariables::Instance().StoryModeConfig.AIConfig, float(aiDifficulty), synergy);
}

bool FightSetup::IsTitleFight() const {
    return fightType == eFightType::FIGHT_1v1_TITLE || fightType == eFightType::FIGHT_TAG_TITLE ||
           fightType == eFightType::FIGHT_3v3_TAG_TITLE;
}

bool FightSetup::Enhances(eRobotType side) const {
    if (!enhancement) return false;
    eEnhancementPlayer wanted = side == eRobotType::USER_ROBOT ? eEnhancementPlayer::PLAYER : eEnhancementPlayer::AI;
    return enhancement->playerType == eEnhancementPlayer::BOTH || enhancement->playerType == wanted;
}
