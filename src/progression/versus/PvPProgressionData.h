#pragma once
#include <string>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Json.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPStatsData.h"
#include "progression/versus/VersusRecord.h"

// The records of bots after their last fights with the player.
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
    std::vector<Entry> entries_;
};

class PvPProgressionData {
public:
    static PvPProgressionData& Own();

    PvPStatsData m_PvPStatsData;
    EventSpecificDataHandler m_EventSpecificDataHandler;
    BotRecords bots;            // saved separately, not by Pack()
    int m_TagModeUnPlayed = 1;  // 0 after the player has opened the versus mode for single fights

    // The player's points in a versus event; below 0: none yet.
    double PointsIn(const EventData& event) const;

    std::string Pack() const;  // three fields, each followed by "79;"
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text);
};
