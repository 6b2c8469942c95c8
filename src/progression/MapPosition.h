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

// The place of the player's present or next fight: a node on the map of the current mode.
struct MapPosition : PlayedMode {
    Ptr<EventData> m_PvEEvent, m_AllianceEvent;
    Ptr<SeasonData> m_currentSeason;
    Ptr<EpisodeData> m_currentEpisode;
    EpisodeNode* m_episodeNode = nullptr;
    int m_currentFightIndex = 0;  // index of the fight among those that the node offers
    Ptr<FightBase> m_currentFight;
    eArenaType arena = eArenaType::NONE;  // the arena for the fight of a lesson, in place of the episode's
    std::vector<SquadInfo> fighters;      // the player's robots in the present fight, or else in the previous one
    float opponentHealth = 0;             // health of all opponents together, at the start of the fight

    static MapPosition& Current();
};
