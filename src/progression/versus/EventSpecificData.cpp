#include "progression/versus/EventSpecificData.h"

#include "config/GameSwitches.h"
#include "core/GameClock.h"
#include "core/TextRecord.h"
#include "online/records/QV_League.h"
#include "progression/events/EndedEvents.h"
#include "progression/events/EventData.h"

void EventSpecificData::IncrementWinsteak() { m_BestWinSteak = std::max(m_BestWinSteak, ++m_Winsteak); }

std::string EventSpecificData::Pack() const { return TextRecord::Pack(*this, "28;"); }
void EventSpecificData::Load(std::string_view text) { TextRecord::Load(text, *this, "28;"); }

Ptr<EventSpecificData> EventSpecificDataHandler::GetEventSpecificData(std::string_view eventID) const {
    auto* record = m_EventSpecificDataList.Find(eventID);
    return record ? *record : nullptr;
}

EventSpecificData& EventSpecificDataHandler::Of(const EventData& event) {
    Ptr<EventSpecificData>& record = m_EventSpecificDataList[event.LeagueID()];
    if (!record) record = Make<EventSpecificData>();
    record->m_eventID = event.LeagueID();
    record->m_GameMode = event.mode;
    if (event.league) record->m_EventEndTimeStamp = event.league->endTimeStamp;
    return *record;
}

void EventSpecificDataHandler::UpdateEventSpecificDataList() {
    int shown = GameSwitches::Now().m_FinishedEventShownHours;
    std::int64_t oldest = GameClock::Seconds() - std::int64_t(shown + 12) * 3600;
    std::vector<std::pair<std::int64_t, std::string>> ended;
    for (auto& [id, record] : m_EventSpecificDataList)
        if (std::int64_t end = record->m_EventEndTimeStamp; end > 0 && end < oldest) ended.emplace_back(end, id);
    for (const std::string& id : EventsToForget(std::move(ended))) m_EventSpecificDataList.erase(id);
}

std::string EventSpecificDataHandler::Pack() const {
    std::vector<std::string> records;
    for (auto& [id, record] : m_EventSpecificDataList) records.push_back(record->Pack());
    return engine::Join(records, "27;");
}
void EventSpecificDataHandler::Load(std::string_view text) {
    m_EventSpecificDataList.clear();
    TextRecord::ForEachPiece(text, "27;", [this](std::string_view piece) {
        if (piece.empty()) return;
        auto record = Make<EventSpecificData>();
        record->Load(piece);
        m_EventSpecificDataList[record->m_eventID] = record;
    });
}
