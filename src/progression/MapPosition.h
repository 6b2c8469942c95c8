#pragma once
#include <vector>

#include "app/GameTypes.h"
#include "characters/SquadInfo.h"
#include "engine/base/Ptr.h"

class EntryEligibilty;
class EpisodeData;
class EpisodeNode;
class EventData;
class FightBase;
class MapProgress;
class NodeFight;
class SeasonData;

// Where the player goes to fight: the mode, and the place on its map. `Fight` is what comes of it.
struct MapPosition {
    eGameMode m_gameMode = eGameMode::NONE;
    Ptr<EventData> m_PvEEvent, m_AllianceEvent;  // that are played
    Ptr<SeasonData> m_currentSeason;
    Ptr<EpisodeData> m_currentEpisode;
    EpisodeNode* m_episodeNode = nullptr;  // inside the current episode
    int m_currentFightIndex = 0;           // among the fights that the node offers
    Ptr<FightBase> m_currentFight;
    std::vector<SquadInfo> fighters;  // the player's, in the last fight

    static MapPosition& Current();
    static eGameMode Mode() { return Current().m_gameMode; }
    // That fight of the node comes next. index: of the node.
    void Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int index, int fight = 0);
    const NodeFight* NodesFight() const;  // null before the first one

    // --- the map that is played, whatever the mode
    static MapProgress* Progress();     // null where the mode keeps none, as in versus
    static Ptr<EpisodeData> Episode();  // none without a map
    static int DifficultyIndex();
    static int GetDifficulty();  // whose rewards and strength count: a map may name another one; -1 without any
    static int NodeIndex();
    static EpisodeNode* NodeAt(int node);        // of this difficulty; null where there is none
    static const EntryEligibilty* EntryRules();  // which robots may fight on the whole map; null: all
    static float OpponentMultiplier();           // by which an event scales its opponents
};
