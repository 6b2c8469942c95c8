#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

class EpisodeNode;
class MapProgress;
class RewardItem;
class StoryModeProgressionData;
enum class eRewardBoxTier : int;

// Which end the player has reached. "All" means that the player has passed every node.
enum class MapEnd { Episode, EpisodeAll, Season, SeasonAll, Story, StoryAll };

struct MapEvents {
    using Rewards = std::vector<RewardItem>;

    // The player enters a node. The cost is paid, but the node isn't marked as entered yet.
    static inline Event<MapProgress&, const EpisodeNode&> OnNodeEntered;
    static inline Event<MapProgress&, const EpisodeNode&, int /*index*/> OnNodeRefused;
    static inline Event<MapProgress&, const std::string& /*path so far*/, bool /*it is finished*/> OnWayExtended;
    // The player has reached the end of a map, a season or a story. The rewards may be empty.
    static inline Event<MapProgress&, MapEnd, const Rewards&> OnEndReached;
    static inline Event<MapProgress&, eRewardBoxTier, int /*which*/, const Rewards&> OnBoxOpened;
    static inline Event<StoryModeProgressionData&> OnRivalChosen;
    static inline Event<StoryModeProgressionData&> OnStoryChosen;
    // The player looks at the rewards of an episode, or of a whole story if the season is -1.
    static inline Event<int /*story*/, int /*season*/, int /*episode*/> OnPrizesShown;

    struct FightResult {
        bool won = false, quit = false, byItself = false;  // `byItself`: the robots fought without the player
    };
    static inline Event<> OnSeasonTold;
    static inline Event<> OnFightBeginsByItself;
    static inline Event<> OnFightEnds;                         // a fight has ended, and no reward has been given yet
    static inline Event<bool /*the map goes on*/> OnFightWon;  // the map has counted the win
    static inline Event<const FightResult&> OnFightSettled;    // after the map's rewards have been given
    static inline Event<> OnFightForgotten;  // the latest fight doesn't count, as if it had never begun
};
