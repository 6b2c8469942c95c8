#include "player/items/UntoldRewards.h"

#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"

engine::Json UntoldRewards::Pack() {
    UntoldRewards untold;
    const XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    if (levels.GetXpLevelUp()) {
        untold.levelBefore = levels.previousXpLevel, untold.xpBefore = levels.previousXp;
        untold.ofLevels = levels.levelUpRewards;
    }
    untold.openedModes = levels.levelUpModes;
    untold.rewards = RewardAnalyser::cachedRewards, untold.doubles = RewardAnalyser::overdriveRewards;
    return engine::ToJson(untold);
}

void UntoldRewards::Load(const engine::Json& saved) {
    auto untold = engine::FromJson<UntoldRewards>(saved).Or({});
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.previousXpLevel = untold.levelBefore, levels.previousXp = untold.xpBefore;
    levels.levelUpRewards = std::move(untold.ofLevels);
    levels.levelUpModes = std::move(untold.openedModes);
    RewardAnalyser::cachedRewards = std::move(untold.rewards);
    RewardAnalyser::overdriveRewards = std::move(untold.doubles);
}
