#pragma once
#include <string>
#include <vector>

#include "core/ItemTypes.h"
#include "engine/base/Random.h"
#include "player/items/Reward.h"

enum class eRarity : int;
enum class eShowType : int;

// An item of one tier. A node of a map can promise a number of items from a tier.

struct RewardBox {
    eRewardBoxTier m_rewardTier = eRewardBoxTier::NONE;
    RewardItem m_reward;  // certain if its probability is 1; between 0 and 1, the probability is a weight
    FIELDS(m_rewardTier, m_reward)
};

class RewardBoxData {
public:
    std::vector<RewardBox> m_rewardBoxList;
    FIELDS(m_rewardBoxList)
    void Initialize();
    std::vector<RewardItem> GetRewardOfTier(eRewardBoxTier tier, int qty) const;
    // Returns `count` different items, or fewer if the list is too short.
    static std::vector<RewardItem> GetXpLevelUpRewards(int count, const std::vector<RewardItem>& list);
    static const RewardItem* GetRandomReward(float totalWeight, const std::vector<RewardItem>& list);
};

// Pools of rewards. Each has items of one kind, from which one is drawn by weight.

ENUM(eRewardItemPoolType, NONE = -1, CHARACTER_POOL_STAR1, CHARACTER_POOL_STAR2, CHARACTER_POOL_STAR3,
     CHARACTER_POOL_STAR4, CHARACTER_POOL_STAR5, CHARACTER_POOL_HERO, CHAR_LEVELUP_MATERIAL_POOL_1,
     CHAR_LEVELUP_MATERIAL_POOL_2, CHAR_LEVELUP_MATERIAL_POOL_3, CHAR_LEVELUP_MATERIAL_POOL_4,
     CHAR_LEVELUP_MATERIAL_POOL_5, CHAR_LEVELUP_MATERIAL_POOL_6, CHAR_RANKUP_MATERIAL_POOL_1,
     CHAR_RANKUP_MATERIAL_POOL_2, CHAR_RANKUP_MATERIAL_POOL_3, CHAR_RANKUP_MATERIAL_POOL_4, CHAR_RANKUP_MATERIAL_POOL_5,
     CHAR_RANKUP_MATERIAL_POOL_6, CHAR_RANKUP_SHARDS_POOL_1, CHAR_RANKUP_SHARDS_POOL_2, CHAR_RANKUP_SHARDS_POOL_3,
     CHAR_RANKUP_SHARDS_POOL_4, CHAR_RANKUP_SHARDS_POOL_5, CHAR_RANKUP_SHARDS_POOL_6, CURRENCY_POOL_1, CURRENCY_POOL_2,
     CURRENCY_POOL_3, CURRENCY_POOL_4, CURRENCY_POOL_5, CURRENCY_POOL_6, CURRENCY_POOL_7, CURRENCY_POOL_8,
     CURRENCY_POOL_9, CURRENCY_POOL_10, HEAL_REVIVE_KIT_POOL_1, HEAL_REVIVE_KIT_POOL_2, HEAL_REVIVE_KIT_POOL_3,
     HEAL_REVIVE_KIT_POOL_4, HEAL_REVIVE_KIT_POOL_5, HEAL_REVIVE_KIT_POOL_6, HEAL_REVIVE_KIT_POOL_7,
     HEAL_REVIVE_KIT_POOL_8, BOOSTS_POOL_1, BOOSTS_POOL_2, BOOSTS_POOL_3, BOOSTS_POOL_4, BOOSTS_POOL_5, BOOSTS_POOL_6,
     BOOSTS_POOL_7, BOOSTS_POOL_8, ENERGY_POOL_1, ENERGY_POOL_2, ENERGY_POOL_3, ENERGY_POOL_4, ENERGY_POOL_5,
     ENERGY_POOL_6, ENERGY_POOL_7, ENERGY_POOL_8)

struct RewardPool {
    eRewardItemPoolType m_eRewardPoolType = eRewardItemPoolType::NONE;
    std::vector<RewardItem> m_RewardItem;
    FIELDS(m_eRewardPoolType, m_RewardItem)
    RewardItem GetRewardItem() const;  // category NONE if the player's level is too low for all items
};

struct RewardPoolItem {
    eRewardItemPoolType m_eRewardPoolType = eRewardItemPoolType::NONE;
    float m_probability = 1;
    FIELDS(m_eRewardPoolType, m_probability)
};

struct RewardPoolItemList {
    std::vector<RewardPoolItem> m_rewardPoolItemList;
    FIELDS(m_rewardPoolItemList)
    bool ValidateReward() const;
    const RewardPoolItem* GetRandomPoolItem() const;
};

class RewardPoolCollection : public RewardPoolItemList {
public:
    std::vector<RewardPool> m_RewardPoolCollectionList;
    FIELDS_OF(RewardPoolItemList, m_RewardPoolCollectionList)
    void Init();
    RewardItem GetRewardItem(eRewardItemPoolType type) const;
};

struct RewardGenerator {
    static Reward GetReward(int rewardItemCount);
    static RewardItem GetRandomRewardItem();
};

struct RewardDifficulty {
    std::vector<RewardList> m_rewardTypes = std::vector<RewardList>(4);
    FIELDS(m_rewardTypes)
    const RewardList& Of(eRewardTypes type) const;  // an empty list if the table has no such rewards
};
struct RewardDifficulty_PvE {
    std::vector<RewardList> m_rewardTypes = std::vector<RewardList>(3);
    FIELDS(m_rewardTypes)
    const RewardList& Of(ePvERewardTypes type) const;
};
struct RewardDifficulty_Alliance {
    std::vector<RewardList> m_rewardTypes = std::vector<RewardList>(3);
    FIELDS(m_rewardTypes)
    const RewardList& Of(eAllianceRewardTypes type) const;
};

template <class Difficulty, int Difficulties>
struct XpLevelBand {
    std::vector<Difficulty> m_difficulty = std::vector<Difficulty>(Difficulties);
    int m_startXPLevel = 0, m_endXPLevel = 160;
    FIELDS(m_difficulty, m_startXPLevel, m_endXPLevel)
    const Difficulty* Of(int difficulty) const {
        bool inside = difficulty >= 0 && std::size_t(difficulty) < m_difficulty.size();
        return inside ? &m_difficulty[std::size_t(difficulty)] : nullptr;
    }
};
struct XPLevelRewardData : XpLevelBand<RewardDifficulty, 3> {
    using Band = XpLevelBand<RewardDifficulty, 3>;
    std::vector<RewardItemOption> m_storyModeRivalRewardList;
    FIELDS_OF(Band, m_storyModeRivalRewardList)
    std::vector<RewardItem> GetStoryModeRivalRewardList(int count) const;
};
using XPLevelRewardData_PvE = XpLevelBand<RewardDifficulty_PvE, 4>;
using XPLevelRewardData_Alliance = XpLevelBand<RewardDifficulty_Alliance, 4>;

class PvERewardData {
public:
    std::vector<XPLevelRewardData> m_RewardList = {{}};
    FIELDS(m_RewardList)
    void Load();
    // Index of the range of levels that has the player's level; 0 if none has.
    int GetRewardIndexForCurrentXpLevel() const;
    const XPLevelRewardData& ForCurrentLevel() const;  // rewards for the player's level; empty if the table is
    std::vector<RewardItem> GetStoryRivalRewards(int count) const;
};

class PvEEventRewardData {
public:
    std::vector<XPLevelRewardData_PvE> m_RewardList = {{}};
    FIELDS(m_RewardList)
    void Load();
    int GetRewardIndexForCurrentXpLevel() const;
    const XPLevelRewardData_PvE& ForCurrentLevel() const;
};

class AllianceEventRewardData {
public:
    std::vector<XPLevelRewardData_Alliance> m_RewardList = {{}};
    FIELDS(m_RewardList)
    void Load();
    int GetRewardIndexForCurrentXpLevel() const;
    const XPLevelRewardData_Alliance& ForCurrentLevel() const;
};

struct XpLevelUpRewardGroup {
    int m_minLevel = 0, m_maxLevel = 0;
    RewardList m_RewardList;
    FIELDS(m_minLevel, m_maxLevel, m_RewardList)
};

class XpLevelUpRewardData {
public:
    std::vector<XpLevelUpRewardGroup> m_ListOfLevelUpRewardGroup;
    FIELDS(m_ListOfLevelUpRewardGroup)
    void Load();
    std::vector<RewardItem> GetXpLevelUpRewards(int level, int count) const;  // all different
    const XpLevelUpRewardGroup* GetRewardGroup(int level) const;              // the last group if none fits
    static const RewardItemOption* GetRandomReward(float totalWeight, const std::vector<RewardItemOption>& list);
};

class OverDriveRwdData {
public:
    std::vector<Reward> m_CharRarityRwds;
    std::vector<Reward> m_TeamSystemRwds, m_TeamSystemRwds_Participate, m_TeamSystemRwds_Lose;
    FIELDS(m_CharRarityRwds, m_TeamSystemRwds, m_TeamSystemRwds_Participate, m_TeamSystemRwds_Lose)
    void Initialize();
    // Null for a number outside the table.
    const Reward* GetRewardForRarity(eRarity rarity) const;
    const Reward* GetRewardForShowType_TeamWin(eShowType show) const;
    const Reward* GetRewardForShowType_TeamParticipate(eShowType show) const;
    const Reward* GetRewardForShowType_TeamLose(eShowType show) const;
};

struct DailyRewardIndex {
    static constexpr bool MayBeEmpty = true;  // without files there are no daily rewards
    std::vector<std::string> FileNames;       // files with the calendars of the daily rewards
    FIELDS(FileNames)
};
