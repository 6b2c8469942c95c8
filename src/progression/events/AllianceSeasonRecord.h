#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

class QV_League;

struct AllianceSeasonRecord {
    OrderedMap<std::string, std::int64_t> points;  // points that the player has won, by "season/alliance"
    std::string eventID;                           // the alliance event whose finished maps are counted
    // Points from events that rank alliances; the latest event comes last.
    OrderedMap<std::string, std::int64_t> eventPoints;
    int m_PlayerCompletions = 0, m_EasyDifficultyCompletions = 0, m_MediumDifficultyCompletions = 0,
        m_HardDifficultyCompletions = 0, m_InsaneDifficultyCompletions = 0;
    FIELDS(points, eventPoints, eventID, m_PlayerCompletions, m_EasyDifficultyCompletions,
           m_MediumDifficultyCompletions, m_HardDifficultyCompletions, m_InsaneDifficultyCompletions)

    void CountInSeason(const std::string& leagueID, std::int64_t won);
    void CountInEvent(const std::string& leagueID, std::int64_t won);

    // Points that the player has won for the current alliance.
    std::int64_t PointsIn(const std::string& leagueID) const;
    bool HasPointsIn(const std::string& leagueID) const { return PointsIn(leagueID) > 0; }
    // Whether the player has helped the alliance that gets the event's reward. That is the current alliance, or one
    // that the player has left since the end of the event.
    bool HasHelped(const QV_League& event) const;
    bool HasFoughtIn(const std::string& leagueID) const;

    std::string Pack() const;
    void Load(std::string_view saved);
};
