#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

class EpisodeNode;
class MapProgress;
class RewardItem;
class StoryModeProgressionData;
enum class eRewardBoxTier : int;

// What an end of a map is the end of. "All" stands for having seen every node.
enum class MapEnd { Episode, EpisodeAll, Season, SeasonAll, Story, StoryAll };

// What the player does on the maps of all modes, and in their fights.
struct MapEvents {
    using Rewards = std::vector<RewardItem>;

    // He goes to a node that he may enter. What it cost is paid; the map does not know yet that he is there.
    static inline Event<MapProgress&, const EpisodeNode&> OnNodeEntered;
    static inline Event<MapProgress&, const EpisodeNode&, int /*index*/> OnNodeRefused;  // his robots don't fit
    static inline Event<MapProgress&, const std::string& /*nodes of his way*/, bool /*it ends here*/> OnWayExtended;
    // What he gets for an end; nothing for one that he has reached before.
    static inline Event<MapProgress&, MapEnd, const Rewards&> OnEndReached;
    static inline Event<MapProgress&, eRewardBoxTier, int /*which*/, const Rewards&> OnBoxOpened;
    static inline Event<StoryModeProgressionData&> OnRivalChosen;  // for the season
    static inline Event<StoryModeProgressionData&> OnStoryChosen;  // he turns to another story
    // He looks at what an episode pays, or all of a story; then its season is -1.
    static inline Event<int /*story*/, int /*season*/, int /*episode*/> OnPrizesShown;

    struct FightResult {
        bool won = false, quit = false, byItself = false;  // his robots fought without him
    };
    static inline Event<> OnSeasonTold;  // that it is over, on the page of the next one
    static inline Event<> OnFightBeginsByItself;
    static inline Event<> OnFightEnds;                       // nothing has been given yet
    static inline Event<const FightResult&> OnFightSettled;  // what it brings is his
    static inline Event<> OnFightForgotten;                  // it brings nothing, and has changed nothing
};
