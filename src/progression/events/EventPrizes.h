#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "player/items/RewardItem.h"

class EventData;
class RwdData;

struct EventPrize {
    std::string title;    // what must be reached
    std::string note;     // the player's progress, or what is still missing
    float progress = -1;  // below 0: no bar
    bool isNext = false;  // the reward for the player's present rank, or for the next goal
    bool isLocked = false, isClaimed = false;
    std::vector<RewardItem> items;
};
using EventPrizes = std::vector<EventPrize>;

namespace EventPrizeList {

EventPrizes OfMap(const EventData& event);
EventPrizes OfTargets(const EventData& event);
EventPrizes OfChain(const EventData& event);
EventPrizes OfMilestones(const EventData& event);
// `rank` below 1: the player has no rank.
EventPrizes OfRanks(const EventData& event, std::int64_t rank, std::int64_t totalEntries);
EventPrizes OfPlaces(const EventData& event);  // rewards for the player's place, and then for that of the alliance
std::int64_t LastPlace(const EventData& event, std::int64_t totalEntries);  // the last place with a reward
// The best rewards, preferably those that can still be won. `most` limits their number if the event has a map, except
// in an alliance's sets.
std::vector<RewardItem> Best(const EventData& event, std::size_t most = 4);
std::vector<RewardItem> OfOwnPlace(const EventData& event);  // empty if the player's place gives none

// The places that a reward is for, such as "Top 3" or "Place 4 to 10". A reward that names only its last place begins
// after `prevLimit`, the last place of the reward before.
std::string RankText(const RwdData& reward, int prevLimit);
bool HoldsRank(const RwdData& reward, int prevLimit, std::int64_t rank, std::int64_t totalEntries);

}  // namespace EventPrizeList
