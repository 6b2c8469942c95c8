#pragma once
#include <string>
#include <vector>

#include "app/GameTypes.h"
#include "engine/base/Ptr.h"

class EpisodeData;
class QV_League;

// An event's own limits for the strength of versus squads, by win streak; an empty list leaves the general one.
struct VsThresholdData {
    std::vector<int> WinStreakThresholds_S;
    std::vector<float> VsRatingThresholds_L;
};

// One live event: what the model reads of it today.
class EventData {
public:
    eGameMode mode = eGameMode::NONE;
    Ptr<QV_League> league;
    Ptr<EpisodeData> m_episodeData;
    int m_currentDifficultyIndex = -1, m_currentNodeIndex = -1;  // where the player stands in it
    bool EnableDifficultyScaling = false, CanReplay = false;

    bool IsSponsored = false;
    int m_TagPlayerCount = 2;  // robots of a squad in a versus event
    Ptr<VsThresholdData> m_VsThresholdData;

    bool IsAllianceWar() const { return mode == eGameMode::ALLIANCE_WAR; }
    void SaveProgress(bool /*bForceLocal*/, const std::string& /*tag*/) {}
};
