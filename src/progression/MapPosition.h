#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "robots/SquadInfo.h"
#include "types/Arenas.h"

class EpisodeData;
class EpisodeNode;
class EventData;
class FightBase;
class SeasonData;
enum class eGameMode : int;

// Where the player goes to fight: the mode, and the place on its map. `PlayedMap` knows that map, and `Fight` is what
// comes of it.
struct MapPosition {
    eGameMode m_gameMode{};
    Ptr<EventData> m_PvEEvent, m_AllianceEvent;  // that are played
    Ptr<SeasonData> m_currentSeason;
    Ptr<EpisodeData> m_currentEpisode;
    EpisodeNode* m_episodeNode = nullptr;  // inside the current episode
    int m_currentFightIndex = 0;           // among the fights that the node offers
    Ptr<FightBase> m_currentFight;
    eArenaType arena = eArenaType::NONE;  // of a lesson's fight, in place of the episode's
    bool isAway = false;                  // he looks at home, at his robots or into the store, and may come back
    bool isSponsored = false;             // the fight is one of a sponsor's event: no synergy counts there
    std::vector<SquadInfo> fighters;      // the player's, in the last fight
    float opponentHealth = 0;             // of all opponents together, when he met them

    static MapPosition& Current();
    static eGameMode Mode() { return Current().m_gameMode; }
    static eGameMode Here();  // NONE while he is away
};
