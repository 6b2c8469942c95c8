#pragma once
#include <string>

#include "app/GameTypes.h"
#include "engine/base/Ptr.h"

class EpisodeData;
class QV_League;

// One live event: what the model reads of it today.
class EventData {
public:
    eGameMode mode = eGameMode::NONE;
    Ptr<QV_League> league;
    Ptr<EpisodeData> m_episodeData;
    int m_currentDifficultyIndex = -1, m_currentNodeIndex = -1;  // where the player stands in it
    bool EnableDifficultyScaling = false, CanReplay = false;

    bool IsAllianceWar() const { return mode == eGameMode::ALLIANCE_WAR; }
    void SaveProgress(bool /*bForceLocal*/, const std::string& /*tag*/) {}
};
