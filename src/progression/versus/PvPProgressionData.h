#pragma once
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPOpponentUserData.h"
#include "progression/versus/PvPStatsData.h"

// How those whom the game plays stood after their last fights with the player. Nobody else keeps their records.
class BotRecords {
public:
    const VersusRecord* Find(const std::string& userName) const;
    void Keep(const std::string& userName, const VersusRecord& record);
    engine::Json Pack() const { return engine::ToJson(entries_); }
    void Load(const engine::Json& saved) { entries_ = engine::FromJson<std::vector<Entry>>(saved).Or({}); }

private:
    struct Entry {
        std::string userName;
        VersusRecord record;
        FIELDS(userName, record)
    };
    std::vector<Entry> entries_;  // the latest last
};

// The player's road through versus play.
class PvPProgressionData {
public:
    static PvPProgressionData& Own();

    PvPStatsData m_PvPStatsData;
    EventSpecificDataHandler m_EventSpecificDataHandler;
    BotRecords bots;            // saved by themselves
    int m_TagModeUnPlayed = 1;  // 0 once he has looked at the mode

    // That he has won in a versus event; below 0: none yet. One without milestones counts none itself.
    double PointsIn(const EventData& event) const;

    std::string Pack() const;  // three fields, each followed by "79;"
    void Load(std::string_view text);
};
