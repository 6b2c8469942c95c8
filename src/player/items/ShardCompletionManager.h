#pragma once
#include <string>
#include <string_view>

#include "core/GachaTypes.h"
#include "engine/base/OrderedMap.h"

// Phases out loot cases that are made of shards. At each start of the game, a partly filled case is completed for free.
// After a number of times it takes no more shards.
class ShardCompletionManager {
public:
    static inline const ShardCompletionManager* Instance = nullptr;

    void Initialize();
    bool CheckIfShardsFillMaxIterationsDone(GachaType type) const;

    std::string Pack() const;
    void LoadData(std::string_view text);

    OrderedMap<GachaType, int> m_ShardCompletionInfo;
    int m_MaxShardCompletionCount = 0;  // 0: no case is phased out
};
