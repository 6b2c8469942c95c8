#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Fields.h"

// --- gifts in an alliance
struct DonorConfig {
    // By the role, the leader's first; the last one counts for all below. All 0: only `MaxGifts` counts, of which 0
    // forbids gifts.
    std::vector<int> DonorFilter{0, 0, 0};
    int MaxGifts = -1, DayLengthInSeconds = 86400;
    FIELDS(DonorFilter, MaxGifts, DayLengthInSeconds)
};
struct DonorReward {
    std::int64_t XPEarned = 0, LoyaltyEarned = 0;
    FIELDS(XPEarned, LoyaltyEarned)
};
