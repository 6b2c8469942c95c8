#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "analytics/QVA.h"
#include "player/items/RewardItem.h"

class EventData;
enum class eRewardBoxTier : int;

namespace QVA {

using Rewards = std::vector<RewardItem>;

inline const RewardItem* FirstOf(const Rewards& rewards) { return rewards.empty() ? nullptr : &rewards[0]; }
std::string GetItemNameQty(const RewardItem& item);      // "Cash|500", "HEAL_KIT|2", "COMBAT|TIER_2|5|400"
std::string GetItemNameQtyFull(const RewardItem& item);  // "Cash||500", "COMBAT|TIER_2|5", or only the category
// The item's first or second type (`which` is 1 or 2), in lower case.
std::string GetSubTypeName(int which, eItemCategory category, int subType1, int subType2);
int XpOf(const Rewards& rewards);
int LastXpOf(const Rewards& rewards);  // experience points of the last reward that has some
// Whether reports name items of this category. Others are reported by their category.
bool IsNamed(eItemCategory category);
// True if items of this category have two numbers, such as tier and class.
bool IsMaterial(eItemCategory category);

// Lists rewards in the fields that follow a report's own fields, each ended by ";". Empty if there are no rewards of
// this kind, unless `always` is set.
std::string GetParamList_RewardOthers(const Rewards& rewards, const EventData* event = nullptr, bool always = false);
std::string GetParamList_RewardLvlUp(const Rewards& rewards, const EventData* event = nullptr);
std::string GetParamList_RewardRankUp(const Rewards& rewards, const EventData* event = nullptr);

// Reports about versus, the reward boxes of a map and the first lessons have their own order of fields.
std::string GetParamList_RewardOthers_1v1(const Rewards& rewards);
std::string GetParamList_RewardOthers_MileStoneTagNew(const Rewards& rewards);
std::string GetParamList_RewardOthers_RankTagNew(const Rewards& rewards);
std::string GetParamList_RewardRankUp_TagNew(const Rewards& rewards, const EventData* event);
std::string GetParamList_RewardAll_FTUE(const Rewards& rewards);
void SendBox(const std::string& base, const std::string& head, eRewardBoxTier tier, int index, const Rewards& contents,
             const EventData* event);

// Sends up to three reports: BASE_Reward_Others (with `always` even if there are none), BASE_Level_Up_Rewards and
// BASE_Rank_Up_Rewards.
void SendRewards(const std::string& base, const std::string& head, const Rewards& rewards,
                 const EventData* event = nullptr, bool always = false);

// Sends one report for each sum of money of these `purses`. Without money, it sends one report, which may have another
// name (`nameWithout`).
enum class Purses { GoldAndCash, All };
void SendForMoney(std::string_view name, const Places& places, const Rewards& rewards,
                  Purses purses = Purses::GoldAndCash, std::string_view nameWithout = {});

}  // namespace QVA
