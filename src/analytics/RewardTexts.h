#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "analytics/QVA.h"
#include "player/items/RewardItem.h"

class EventData;
enum class eRewardBoxTier : int;

// What the player was given, in the words and places that the reports of all modes share.
namespace QVA {

using Rewards = std::vector<RewardItem>;

inline const RewardItem* FirstOf(const Rewards& rewards) { return rewards.empty() ? nullptr : &rewards[0]; }
std::string GetItemNameQty(const RewardItem& item);      // "Cash|500", "HEAL_KIT|2", "COMBAT|TIER_2|5|400"
std::string GetItemNameQtyFull(const RewardItem& item);  // "Cash||500", "COMBAT|TIER_2|5": always three parts
std::string GetSubTypeName(int which, eItemCategory category, int subType1, int subType2);  // 1 or 2; in small letters
int XpOf(const Rewards& rewards);
int LastXpOf(const Rewards& rewards);  // reports of versus and of ends tell the last one, should there be several
// Whether reports name such a thing. What belongs to alliances, events or versus alone is told by its kind; packs,
// passes and second tries have names in some of them.
bool IsNamed(eItemCategory category);
bool IsMaterial(eItemCategory category);  // two numbers tell it, such as rarity and class: events name the category too

// Fields that follow an event's own, each ended by ";": what came of each kind, from loot cases to materials. An event
// for which the player has chosen a show tells that too. Empty when nothing of theirs was given, but for `always`.
std::string GetParamList_RewardOthers(const Rewards& rewards, const EventData* event = nullptr, bool always = false);
std::string GetParamList_RewardLvlUp(const Rewards& rewards, const EventData* event = nullptr);
std::string GetParamList_RewardRankUp(const Rewards& rewards, const EventData* event = nullptr);

// Versus lists have places of their own; so have the boxes of a map and the first lessons.
std::string GetParamList_RewardOthers_1v1(const Rewards& rewards);
std::string GetParamList_RewardOthers_MileStoneTagNew(const Rewards& rewards);
std::string GetParamList_RewardOthers_RankTagNew(const Rewards& rewards);
std::string GetParamList_RewardRankUp_TagNew(const Rewards& rewards, const EventData* event);
std::string GetParamList_RewardAll_FTUE(const Rewards& rewards);
void SendBox(const std::string& base, const std::string& head, eRewardBoxTier tier, int index, const Rewards& contents,
             const EventData* event);

// Up to three events: BASE_Reward_Others (`always`, or if there are any), BASE_Level_Up_Rewards, BASE_Rank_Up_Rewards.
void SendRewards(const std::string& base, const std::string& head, const Rewards& rewards,
                 const EventData* event = nullptr, bool always = false);

// One event for each sum of money among the rewards; else one without, in some reports under a name of its own.
enum class Purses { GoldAndCash, All };
void SendForMoney(std::string_view name, const Places& places, const Rewards& rewards,
                  Purses purses = Purses::GoldAndCash, std::string_view nameWithout = {});

}  // namespace QVA
