#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "core/GameTypes.h"
#include "core/Saved.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class EventData;

// The player's versus fights in one live event. Others see it in his summary, so each value keeps its place there.
struct EventSpecificData {
    std::string m_eventID;
    eGameMode m_GameMode = eGameMode::NONE;
    std::int64_t m_RepectPoints = 0;
    int m_Winsteak = 0, m_BestWinSteak = 0, m_WinCount = 0, m_LoseCount = 0;
    int m_IsDeathSquad = 0;        // 1: the next opponents are far too strong
    std::string m_group, m_SegId;  // his group, and his part of the board
    float m_days = 0;              // since he joined, when he was given the group
    double m_locScore = -1;        // while it is too low for the board
    double m_MinScoreLB = 0;       // below it nobody stands there
    std::int64_t m_EventEndTimeStamp = -1;

    void IncrementWinsteak();
    SAVED(m_eventID, m_RepectPoints, m_Winsteak, m_BestWinSteak, m_WinCount, m_LoseCount, m_GameMode, m_IsDeathSquad,
          m_group, m_SegId, m_days, m_locScore, m_MinScoreLB, m_EventEndTimeStamp)
    std::string Pack() const;  // each field followed by "28;"
    void Load(std::string_view text);
};

// Those of all events, by the event's id, until some time after its end.
class EventSpecificDataHandler {
public:
    Ptr<EventSpecificData> GetEventSpecificData(std::string_view eventID) const;  // none for an event never played
    EventSpecificData& Of(const EventData& event);                                // made when it is missing
    void UpdateEventSpecificDataList();                                           // drops those of long ago
    std::string Pack() const;
    void Load(std::string_view text);

private:
    OrderedMap<std::string, Ptr<EventSpecificData>> m_EventSpecificDataList;
};
