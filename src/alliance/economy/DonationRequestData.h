#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "alliance/economy/ShellRecords.h"
#include "core/Currency.h"
#include "core/ItemTypes.h"
#include "player/items/RewardItem.h"

struct ItemRequest {
    RewardItem Item;
    Currency Price;
    ::DonorReward DonorReward;
    FIELDS(Item, Price, DonorReward)
};

// Gifts that the player may send or ask for at a certain level, XP or loyalty. A `MaxValue` below 0 means no upper end.
struct ItemRequestData {
    eRequestFilter DonationFilter = eRequestFilter::LEVEL;
    std::int64_t MinValue = 0, MaxValue = -1;
    std::vector<ItemRequest> ItemRequests;
    FIELDS(DonationFilter, MinValue, MaxValue, ItemRequests)

    bool IsOpen() const;
};

// How many units of an item a player may request from the alliance at once, by the player's rating.
struct DonationRequestRule {
    std::array<float, 2> MinMaxLevel{};  // ratings from the first value up to just below the second one
    int healKit = 1, reviveKit = 1, boost = 1;
    FIELDS(MinMaxLevel, healKit, reviveKit, boost)

    bool IsInsideMyBucket(int rating) const {
        return float(rating) >= MinMaxLevel[0] && float(rating) < MinMaxLevel[1];
    }
    // Units that a player may request; 0 for items other than boosts and kits.
    int GetCardCount(const RewardItem& item) const;
};

struct DonationRequestData {
    ::DonorConfig DonorConfig;
    DonorReward PerGold;  // what the giver gets for each whole piece of gold that gifts to treasuries are worth
    std::vector<::ItemRequestData> ItemRequestData;
    std::vector<DonationRequestRule> RequestRules;
    FIELDS(DonorConfig, PerGold, ItemRequestData, RequestRules)

    int UnitsToAskFor(const RewardItem& item, int rating) const;  // at least one
    // Loyalty for a player who has given this much to treasuries, in one gift or in many.
    std::int64_t LoyaltyOf(eCurrency currency, std::int64_t given) const;

    static const DonationRequestData& Get();
};
