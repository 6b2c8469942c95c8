#pragma once
#include <optional>
#include <vector>

#include "core/GachaTypes.h"
#include "player/items/RewardItem.h"

class GachaItem;
enum class eRewardItemOptionType : int;

// What a fight, a node or an episode gives. The certain items stand first once the chances have been drawn.
class Reward {
public:
    Reward() = default;
    explicit Reward(std::vector<RewardItem> items) : m_ItemList(std::move(items)) {}

    std::vector<RewardItem> m_ItemList;
    FIELDS_SOME(m_ItemList)
    int level = 0;  // of the player, whose table gave it; 0: the map's own; below 0: an old save doesn't say

    void AddRewardToList(RewardItem item) { m_ItemList.push_back(std::move(item)); }
    void AddRewardToReward(const Reward& other);  // quantities of the same thing add up
    void RemoveReward(const Reward& other);       // its certain items
    int GetValidRewardCount() const;              // of certain items
    std::vector<RewardItem> CertainItems() const;

    void ApplyVarianceToCurrencyRewards();  // a little more or less cash
    void ApplyProbabilityToReward();        // money and XP become certain, and at most one other item
    void ApplyChoiceNodeMultiplier();
};

// One of the things that a weighted list may give: an item, or a draw from a pool of the loot cases.
struct RewardItemOption {
    eRewardItemOptionType m_rewardOptionType{};
    float m_probability = 1;  // its weight; exactly 1: always given
    RewardItem m_rewardItem;
    eGachaItemPoolType m_rewardPoolType = eGachaItemPoolType::CHARACTER_POOL_STAR1;
    int minCount = 1, maxCount = 1;  // of what the pool gives
    FIELDS(m_rewardOptionType, m_probability, m_rewardItem, m_rewardPoolType, minCount, maxCount)

    // Category NONE when the pool has nothing to give.
    RewardItem GetRewardItem() const;
    static RewardItem GetGachaItemRewardItem(eGachaItemPoolType pool, int min, int max);
    static Ptr<GachaItem> GetGachaItemForReward(eGachaItemPoolType pool);
};

class RewardList {
public:
    std::vector<RewardItemOption> m_rewardItemOptionList;
    FIELDS(m_rewardItemOptionList)

    // What is certain, then at most one of the others. With the same luck, from 0 to 1, lists of the same chances give
    // the same one.
    std::vector<RewardItem> GetRewardItemList(std::optional<float> luck = {}) const;
};
