#include "progression/versus/PvPProgressionData.h"

#include "core/TextRecord.h"

std::string PvPProgressionData::Pack() const {
    return TextRecord::JoinEnded("79;", m_PvPStatsData.Pack(), m_TagModeUnPlayed, m_EventSpecificDataHandler.Pack());
}

void PvPProgressionData::Load(std::string_view text) {
    std::string stats, events;
    TextRecord::Load(text, "79;", stats, m_TagModeUnPlayed, events);
    m_PvPStatsData.Load(stats);
    if (!text.empty()) m_EventSpecificDataHandler.Load(events);
}
