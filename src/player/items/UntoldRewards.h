#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/JsonForward.h"
#include "player/items/RewardAnalyser.h"

// The part of the save with rewards that the player hasn't been shown yet.
struct UntoldRewards {
    int levelBefore = -1;
    std::int64_t xpBefore = -1;
    std::vector<RewardItem> ofLevels;
    std::vector<eGameMode> openedModes;
    std::vector<CachedReward> rewards;
    std::vector<OverdriveInfo> doubles;
    FIELDS(levelBefore, xpBefore, ofLevels, openedModes, rewards, doubles)

    static engine::Json Pack();
    static void Load(const engine::Json& saved);
};
