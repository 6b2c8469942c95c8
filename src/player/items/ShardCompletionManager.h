#pragma once
#include <string>
#include <string_view>

#include "core/GachaTypes.h"
#include "engine/base/OrderedMap.h"

// Lets a shard case run out: at each start a partly filled one is completed for free, so many times, and after the last
// time it takes no more shards.
class ShardCompletionManager {
public:
    void Initialize();
    bool CheckIfShardsFillMaxIterationsDone(GachaType type) const;
    void CompleteShardsForLootCase(GachaType type);

    std::string Pack() const;
    void LoadData(std::string_view text);

    OrderedMap<GachaType, int> m_ShardCompletionInfo;
    int m_MaxShardCompletionCount = 0;  // 0: no such limit, else what versus promises would never come
};
