#pragma once
#include <cstdint>
#include <vector>

#include "app/ShellRecords.h"
#include "economy/Currency.h"
#include "economy/RewardItem.h"

// Something that players give each other: what it costs, and what who gives it gains.
struct ItemRequest {
    RewardItem Item;
    Currency Price;
    ::DonorReward DonorReward;
    FIELDS(Item, Price, DonorReward)
};

// Gifts for those who have come so far. Below 0, the upper end is open.
struct ItemRequestData {
    eRequestFilter DonationFilter = eRequestFilter::LEVEL;
    std::int64_t MinValue = 0, MaxValue = -1;
    std::vector<ItemRequest> ItemRequests;
    FIELDS(DonationFilter, MinValue, MaxValue, ItemRequests)

    bool IsOpen() const;  // to the player
};

// The rules of giving: to other players, and to the alliance's treasury.
struct DonationRequestData {
    ::DonorConfig DonorConfig;
    DonorReward PerGold;  // for each gold's worth that the treasury gets
    std::vector<::ItemRequestData> ItemRequestData;
    int RequestUnits = 3;  // that a member asks his alliance for at once
    int RequestSeconds = 28800;
    FIELDS(DonorConfig, PerGold, ItemRequestData, RequestUnits, RequestSeconds)

    static const DonationRequestData& Get();  // the newest content file
};
