#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "player/items/RewardItem.h"

class EventData;
class RwdData;

// What a live event pays, line by line: for its difficulties, for milestones, for places on its board.
struct EventPrize {
    std::string title;    // what must be reached
    std::string note;     // how far the player is, or what he still needs
    float progress = -1;  // below 0: it has no bar
    bool isNext = false;  // the player's own place, or what he is after
    bool isLocked = false, isClaimed = false;
    std::vector<RewardItem> items;
};
using EventPrizes = std::vector<EventPrize>;

namespace EventPrizeList {

EventPrizes OfMap(const EventData& event);
EventPrizes OfTargets(const EventData& event);     // whom a group takes down together
EventPrizes OfChain(const EventData& event);       // fight by fight, where one run is all
EventPrizes OfSet(const Ptr<EventData>& event);    // of an alliance: what it has captured so far will bring
EventPrizes OfMilestones(const EventData& event);  // by the points they ask for, since a number says nothing
EventPrizes OfRanks(const EventData& event, std::int64_t rank, std::int64_t totalEntries);  // below 1: none
EventPrizes OfPlaces(const EventData& event);  // the player's on its board, then his alliance's, which pay him, too
std::int64_t LastPlace(const EventData& event, std::int64_t totalEntries);  // that its board pays
// What the most can win, with the prize for completing all of it; of a map's as many as a card shows, or whoever asks.
std::vector<RewardItem> Best(const EventData& event, std::size_t most = 4);
std::vector<RewardItem> OfOwnPlace(const EventData& event);  // none without one that pays

// "Top 3", "Place 4 to 10": the places that a reward is for, behind those of the one before it. Empty for one that
// nobody can reach.
std::string RankText(const RwdData& reward, int prevLimit);
bool HoldsRank(const RwdData& reward, int prevLimit, std::int64_t rank, std::int64_t totalEntries);

}  // namespace EventPrizeList
