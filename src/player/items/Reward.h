#pragma once
#include <optional>
#include <vector>

#include "core/GachaTypes.h"
#include "player/items/RewardItem.h"

class GachaItem;
enum class eRewardItemOptionType : int;

class Reward {
public:
    Reward() = default;
    explicit Reward(std::vector<RewardItem> items) : m_ItemList(std::move(items)) {}

    std::vector<RewardItem> m_ItemList;
    FIELDS_SOME(m_ItemList)
    int level = 0;  // account level whose table gave the reward; 0: the map gives it; below 0: an old save doesn't say

    void AddRewardToList(RewardItem item) { m_ItemList.push_back(std::move(item)); }
    // Takes the items from a save, unless `items` is empty.
    void TakeSaved(std::vector<RewardItem> items);
    void AddRewardToReward(const Reward& other);
    void RemoveReward(const Reward& other);
    std::vector<RewardItem> CertainItems() const;

    void ApplyVarianceToCurrencyRewards();
    // Goes through the items that aren't certain. Gold and XP become certain. The first other item that the random
    // number hits becomes certain, too, and ends the search.
    void ApplyProbabilityToReward();
    void ApplyChoiceNodeMultiplier();
};

// One option in a weighted list: an item, or a draw from a pool of the loot cases.
struct RewardItemOption {
    eRewardItemOptionType m_rewardOptionType{};
    float m_probability = 1;  // the option's weight; in GetRewardItemList, 1 means always given
    RewardItem m_rewardItem;
    eGachaItemPoolType m_rewardPoolType = eGachaItemPoolType::CHARACTER_POOL_STAR1;
    int minCount = 1, maxCount = 1;  // quantity of an item from the pool
    FIELDS(m_rewardOptionType, m_probability, m_rewardItem, m_rewardPoolType, minCount, maxCount)

    // Category NONE if the pool is empty, or if only a newer version of the game knows the option.
    RewardItem GetRewardItem() const;
    static RewardItem GetGachaItemRewardItem(eGachaItemPoolType pool, int min, int max);
    static Ptr<GachaItem> GetGachaItemForReward(eGachaItemPoolType pool);
};

class RewardList {
public:
    std::vector<RewardItemOption> m_rewardItemOptionList;
    FIELDS(m_rewardItemOptionList)

    // All certain items, and at most one of the others. `luck`, from 0 to 1, replaces the random number: the same luck
    // draws the same option.
    std::vector<RewardItem> GetRewardItemList(std::optional<float> luck = {}) const;
};
