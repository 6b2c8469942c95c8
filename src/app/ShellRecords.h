#pragma once
#include <array>
#include <cstdint>

#include "engine/base/Fields.h"

// --- gifts in an alliance
struct DonorConfig {
    std::array<int, 3> DonorFilter{};
    int MaxGifts = -1, DayLengthInSeconds = 86400;
    FIELDS(DonorFilter, MaxGifts, DayLengthInSeconds)
};
struct DonorReward {
    std::int64_t XPEarned = 0, LoyaltyEarned = 0;
    FIELDS(XPEarned, LoyaltyEarned)
};
