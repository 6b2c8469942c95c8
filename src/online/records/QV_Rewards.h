#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

struct QV_RewardData {
    std::int64_t expireOn = 0;  // seconds since 1970
    std::shared_ptr<const engine::Json> customData;
};

struct QV_Reward {
    std::string id, userName, gameType, name;
    double points = 0;
    Ptr<QV_RewardData> rewardData;
    bool bExpired = false, bClaimed = false;

    bool IsValid() const { return points > 0 && !bClaimed; }
    bool IsExpired(std::int64_t now);
};

// Rewards that can expire. The list is neither sent nor saved.
class QV_Rewards {
public:
    std::string id, userName;
    std::int64_t updatedOn = 0;
    List<QV_Reward> rewardList;

    void AddReward(Ptr<QV_Reward> reward);
    Ptr<QV_Reward> GetReward(int index) const;
    // Each reward can be collected once, even after its end. Returns null if nothing was collected.
    Ptr<QV_RewardData> CollectReward(int index);
    void CheckForExpiry(std::int64_t now);
    bool IsExpired(int index, std::int64_t now) const;
    void Clear() { *this = {}; }
};
