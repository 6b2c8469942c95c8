#include "progression/versus/PvPProgressionData.h"

#include <algorithm>

#include "core/TextRecord.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRecords.h"

const VersusRecord* BotRecords::Find(const std::string& userName) const {
    auto found = std::ranges::find(entries_, userName, &Entry::userName);
    return found == entries_.end() ? nullptr : &found->record;
}

void BotRecords::Keep(const std::string& userName, const VersusRecord& record) {
    constexpr std::size_t Most = 60;
    std::erase_if(entries_, [&](const Entry& entry) { return entry.userName == userName; });
    entries_.push_back({userName, record});
    if (entries_.size() > Most) entries_.erase(entries_.begin());
}

PvPProgressionData& PvPProgressionData::Own() { return *PvPRecords::Instance->m_PvPProgressionData; }

double PvPProgressionData::PointsIn(const EventData& event) const {
    if (!event.progressRewards().empty()) return event.Score();
    auto record = m_EventSpecificDataHandler.GetEventSpecificData(event.LeagueID());
    return record ? record->m_locScore : -1;
}

std::string PvPProgressionData::Pack() const { return TextRecord::Pack(*this, "79;"); }
void PvPProgressionData::Saved(TextRecord::Fields& text) {
    text(m_PvPStatsData, m_TagModeUnPlayed, m_EventSpecificDataHandler);
}

void PvPProgressionData::Load(std::string_view text) { TextRecord::Load(text, *this, "79;"); }
