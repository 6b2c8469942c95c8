#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "player/items/Reward.h"

class CharacterDetails;

// A few things that help right now, at one reduced price in gold: after a lost fight, and before a title fight.
class UpgradeOfferItem {
public:
    bool isPurchased = false;
    bool isSeen = false;  // uncovered: when it comes back it is open
    int CostBase = 0;     // what all of it would cost elsewhere
    int CostTotal = 0;    // what it costs here
    std::vector<int> RewardTiers;
    std::vector<RewardItem> RewardsItemList;

    bool Valid() const;  // there is something to buy
    std::string Pack() const;
    void Load(std::string_view data);  // the game only asks whether there is a text: each title has one offer
};
using TitleMatchOfferItem = UpgradeOfferItem;

// For players of these levels.
struct UpgradeTier {
    int m_ValueTier = 0, m_XpRequired = 0;
    int m_XpMaxCap = 0;  // below 1: no highest level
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

// What such offers are drawn from.
class OfferRewardTable {
public:
    std::vector<UpgradeRewardGroup> m_ListOfTiers;
    FIELDS(m_ListOfTiers)
    // Up to `count` different things that help, then others. After some robots have lost a fight only what helps: it
    // takes one of them its next step further, or is a kit that somebody needs now.
    using Robots = std::vector<Ptr<CharacterDetails>>;
    UpgradeOfferItem Draw(int count, int level, const Robots* beaten = nullptr) const;
    void LeaveOutKits();  // where nobody may use them
};

class UpgradeOfferData : public OfferRewardTable {
public:
    bool isUpgradeOfferEnable = false;
    int offerDurationInMins = 3;  // at least, from one offer to the next
    void Initialize();
    bool CanShowOffer() const;
    // Not valid when there is none now. Each one counts, shown or not.
    UpgradeOfferItem GetUpgradeOffer(int count, const Robots& beaten, bool force = false) const;
};

class TitleOfferData : public OfferRewardTable {
public:
    bool isTitleOfferEnable = false;
    void Initialize();
    TitleMatchOfferItem GenerateTitleOffer(int count) const;
};
