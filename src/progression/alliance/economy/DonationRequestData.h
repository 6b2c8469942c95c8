#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "core/Currency.h"
#include "core/ItemTypes.h"
#include "player/items/RewardItem.h"
#include "progression/alliance/economy/ShellRecords.h"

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

// How many things at once a player may ask his alliance for, by his rating.
struct DonationRequestRule {
    std::array<float, 2> MinMaxLevel{};  // from the first on, and below the second
    int healKit = 1, reviveKit = 1, boost = 1;
    FIELDS(MinMaxLevel, healKit, reviveKit, boost)

    bool IsInsideMyBucket(int rating) const {
        return float(rating) >= MinMaxLevel[0] && float(rating) < MinMaxLevel[1];
    }
    int GetCardCount(const RewardItem& item) const;  // 0 for what is of none of these kinds
};

// The rules of giving: to other players, and to the alliance's treasury.
struct DonationRequestData {
    ::DonorConfig DonorConfig;
    DonorReward PerGold;  // for each whole gold's worth that somebody gives to treasuries
    std::vector<::ItemRequestData> ItemRequestData;
    std::vector<DonationRequestRule> RequestRules;
    FIELDS(DonorConfig, PerGold, ItemRequestData, RequestRules)

    int UnitsToAskFor(const RewardItem& item, int rating) const;  // at least one
    // Of who has given a treasury so much of it, in however many gifts.
    std::int64_t LoyaltyOf(eCurrency currency, std::int64_t given) const;

    static const DonationRequestData& Get();  // the newest content file
};
