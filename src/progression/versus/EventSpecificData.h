#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/GameTypes.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class EventData;

// The player's record in one versus event. Other players' games read it, so the order of the fields must stay.
struct EventSpecificData {
    std::string m_eventID;
    eGameMode m_GameMode = eGameMode::NONE;
    std::int64_t m_RepectPoints = 0;
    int m_Winsteak = 0, m_BestWinSteak = 0, m_WinCount = 0, m_LoseCount = 0;
    int m_IsDeathSquad = 0;        // 1: the next opponents are far stronger than the player's squad
    std::string m_group, m_SegId;  // the player's group, and the segment of the leaderboard
    float m_days = 0;              // days between joining the game and getting the group
    double m_locScore = -1;        // the player's points, even if the leaderboard has none of them yet; below 0: none
    double m_MinScoreLB = 0;       // lowest score that gets onto the leaderboard
    std::int64_t m_EventEndTimeStamp = -1;

    void IncrementWinsteak();
    FIELDS_SOME(m_eventID, m_RepectPoints, m_Winsteak, m_BestWinSteak, m_WinCount, m_LoseCount, m_GameMode,
                m_IsDeathSquad, m_group, m_SegId, m_days, m_locScore, m_MinScoreLB, m_EventEndTimeStamp)
    std::string Pack() const;
    void Load(std::string_view text);
};

class EventSpecificDataHandler {
public:
    // Null if there is no record of the event.
    Ptr<EventSpecificData> GetEventSpecificData(std::string_view eventID) const;
    EventSpecificData& Of(const EventData& event);
    void UpdateEventSpecificDataList();  // removes the records of events that ended long ago
    std::string Pack() const;
    void Load(std::string_view text);

private:
    OrderedMap<std::string, Ptr<EventSpecificData>> m_EventSpecificDataList;
};
