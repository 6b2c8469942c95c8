#pragma once
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPStatsData.h"

// The player's road through versus play.
class PvPProgressionData {
public:
    PvPStatsData m_PvPStatsData;
    EventSpecificDataHandler m_EventSpecificDataHandler;
    int m_TagModeUnPlayed = 1;  // 0 once he has looked at the mode

    std::string Pack() const;  // three fields, each followed by "79;"
    void Load(std::string_view text);
};
