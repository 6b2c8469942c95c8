#pragma once
#include <vector>

#include "core/Arenas.h"
#include "core/PlayedMode.h"
#include "engine/base/Ptr.h"
#include "robots/SquadInfo.h"

class EpisodeData;
class EpisodeNode;
class EventData;
class FightBase;
class SeasonData;

// Where the player goes to fight: the place on the map of the mode. `PlayedMap` knows that map, and `Fight` is what
// comes of it.
struct MapPosition : PlayedMode {
    Ptr<EventData> m_PvEEvent, m_AllianceEvent;  // that are played
    Ptr<SeasonData> m_currentSeason;
    Ptr<EpisodeData> m_currentEpisode;
    EpisodeNode* m_episodeNode = nullptr;  // inside the current episode
    int m_currentFightIndex = 0;           // among the fights that the node offers
    Ptr<FightBase> m_currentFight;
    eArenaType arena = eArenaType::NONE;  // of a lesson's fight, in place of the episode's
    std::vector<SquadInfo> fighters;      // the player's, in the last fight
    float opponentHealth = 0;             // of all opponents together, when he met them

    static MapPosition& Current();
};
