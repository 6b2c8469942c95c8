#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "player/items/Reward.h"

class CharacterDetails;

// A few useful items at one reduced price in gold.
class UpgradeOfferItem {
public:
    bool isPurchased = false;
    bool isSeen = false;  // the player has uncovered the items
    int CostBase = 0;     // usual price of all items together
    int CostTotal = 0;
    std::vector<int> RewardTiers;
    std::vector<RewardItem> RewardsItemList;

    bool Valid() const;
    std::string Pack() const;
    void Load(std::string_view data);
    void Saved(TextRecord::Fields& text);
};
using TitleMatchOfferItem = UpgradeOfferItem;

// The price and the weight that a group of items has for players of certain account levels.
struct UpgradeTier {
    int m_ValueTier = 0, m_XpRequired = 0;
    int m_XpMaxCap = 0;  // below 1: no upper limit
    int m_GoldValue = 0;
    float m_Weight = 0;
    FIELDS(m_ValueTier, m_XpRequired, m_XpMaxCap, m_GoldValue, m_Weight)
    bool Fits(int level) const { return level >= m_XpRequired && (m_XpMaxCap < 1 || level <= m_XpMaxCap); }
};
struct UpgradeRewardGroup {
    int m_CostBase = 0;
    float m_Weight = 0;
    std::vector<UpgradeTier> m_ListOfTiers;
    RewardList m_RewardList;
    FIELDS(m_CostBase, m_Weight, m_ListOfTiers, m_RewardList)
};

class OfferRewardTable {
public:
    std::vector<UpgradeRewardGroup> m_ListOfTiers;
    FIELDS(m_ListOfTiers)
    using Robots = std::vector<Ptr<CharacterDetails>>;
    // Draws up to `count` different items: first those that help the player, then others. With `beaten`, the robots
    // that have lost a fight, it only draws items that help.
    UpgradeOfferItem Draw(int count, int level, const Robots* beaten = nullptr) const;
    void LeaveOutKits();
};

class UpgradeOfferData : public OfferRewardTable {
public:
    bool isUpgradeOfferEnable = false;
    int offerDurationInMins = 3;  // minimum time between two offers
    void Initialize();
    bool CanShowOffer() const;
    // Returns an invalid offer if there is none now. Each valid one restarts the waiting time.
    UpgradeOfferItem GetUpgradeOffer(int count, const Robots& beaten, bool force = false) const;
};

class TitleOfferData : public OfferRewardTable {
public:
    bool isTitleOfferEnable = false;
    void Initialize();
    TitleMatchOfferItem GenerateTitleOffer(int count) const;
};
