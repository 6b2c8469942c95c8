#pragma once
#include <string>

#include "app/GameTypes.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class EpisodeData;
class EpisodeNode;
class EventData;
class FightBase;
class SeasonData;

// Where the player goes to fight: the place on a map, or the event. `Fight` is what comes of it.
struct CurrentFight {
    eGameMode m_gameMode = eGameMode::NONE;
    Ptr<EpisodeData> m_currentEpisode;
    EpisodeNode* m_episodeNode = nullptr;  // inside the current episode
    Ptr<FightBase> m_currentFight;
    int m_currentFightIndex = 0;
    Ptr<SeasonData> m_currentSeason;
    Ptr<EventData> m_PvEEvent, m_AllianceEvent;
    OrderedMap<std::string, std::string> ScoreValidation;
};
