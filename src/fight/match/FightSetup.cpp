#include "fight/match/FightSetup.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/MatchTypes.h"
#include "fight/FightTypes.h"
#include "fight/match/MatchKinds.h"

int FightSetup::CalculateAIDifficulty(int asSet, float synergy) const {
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    int percent = fitted ? fitted->Compute(config, float(asSet)) : asSet;
    return std::max(0, percent - int(float(percent) * synergy));
}

// The difficulty of a ring fight, in percent. In versus events it stays as it was set.
int FightSetup::ComputeRingDifficulty() const {
    if (!fitted || mode == eGameMode::PVP_EVENT) return aiDifficulty;
    EPISODE_AI_CONFIG config = GameVariables::Instance().StoryModeConfig.AIConfig;
    config.AIDifficultyAdjustRating = 0;
    bool isRated = mode == eGameMode::STORY_MODE && config.UseNewAIDifficulty;
    return fitted->Compute(config, isRated ? 0 : float(aiDifficulty));
}

bool FightSetup::IsTitleFight() const {
    return fightType == eFightType::FIGHT_1v1_TITLE || fightType == eFightType::FIGHT_TAG_TITLE ||
           fightType == eFightType::FIGHT_3v3_TAG_TITLE;
}

bool FightSetup::HasBelt() const {
    return IsTitleFight() || matchType == eMatchType::LADDER || matchType == eMatchType::SPECIAL_9;
}

bool FightSetup::TakesBelt(eRobotType winner) const { return !isDefence || winner == eRobotType::USER_ROBOT; }

bool FightSetup::Enhances(eRobotType side) const {
    if (!enhancement) return false;
    eEnhancementPlayer wanted = side == eRobotType::USER_ROBOT ? eEnhancementPlayer::PLAYER : eEnhancementPlayer::AI;
    return enhancement->playerType == eEnhancementPlayer::BOTH || enhancement->playerType == wanted;
}
float FightSetup::EnhancementOfHealth(eRobotType side) const {
    bool isEnhanced = Enhances(side) && enhancement->enhancementType == eEnhancementType::ENHANCE_HEALTH;
    return isEnhanced ? enhancement->value : 1;
}
