#pragma once
#include "progression/versus/EventSpecificData.h"
#include "save/KeptRecord.h"

// Counters of the fights against other players' teams.
struct PvPStatsData {
    int Winstreak_1v1 = 0, LossStreak_1v1 = 0, Adj_WinLoseCount_1v1 = 0, WinCount_1v1 = 0, LoseCount_1v1 = 0;
    int Winstreak_Rivals = 0, LossStreak_Rivals = 0, Adj_WinLoseCount_Rivals = 0, WinCount_Rivals = 0,
        LoseCount_Rivals = 0;
};

// The player's road through versus play. It comes with the versus mode; its saved state is kept as it is.
class PvPProgressionData : public KeptRecord {
public:
    PvPStatsData m_PvPStatsData;
    EventSpecificDataHandler m_EventSpecificDataHandler;
};
class PvpRivalModeData : public KeptRecord {};
