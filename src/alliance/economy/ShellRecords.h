#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Fields.h"

struct DonorConfig {
    // Gifts per day by role, the leader's first. The last value counts for all roles below. If all are 0, only
    // `MaxGifts` counts.
    std::vector<int> DonorFilter{0, 0, 0};
    int MaxGifts = -1, DayLengthInSeconds = 86400;
    FIELDS(DonorFilter, MaxGifts, DayLengthInSeconds)
};
struct DonorReward {
    std::int64_t XPEarned = 0, LoyaltyEarned = 0;
    FIELDS(XPEarned, LoyaltyEarned)
};
