#include "progression/versus/VersusRecord.h"

#include <algorithm>

#include "core/VersusMode.h"
#include "engine/base/Text.h"
#include "progression/events/EventData.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPStatsData.h"

VersusRecord VersusRecord::Of(eVersusMode mode, const PvPStatsData& stats, const EventSpecificDataHandler& events,
                              const EventData* event) {
    if (mode == eVersusMode::RIVALS)
        return {stats.HighestWinsteak_Rivals, stats.Winstreak_Rivals, stats.WinCount_Rivals, stats.LoseCount_Rivals};
    if (mode == eVersusMode::SINGLE)
        return {stats.HighestWinstreak_1v1, stats.Winstreak_1v1, stats.WinCount_1v1, stats.LoseCount_1v1};
    auto kept = event ? events.GetEventSpecificData(event->LeagueID()) : nullptr;
    if (!kept) return {};
    return {kept->m_BestWinSteak, kept->m_Winsteak, kept->m_WinCount, kept->m_LoseCount};
}

void VersusRecord::Count(bool isWon) {
    ++(isWon ? won : lost);
    streak = isWon ? streak + 1 : 0;
    best = std::max(best, streak);
}

std::string VersusRecord::Fights() const { return FormatText("[00FF00]{0:n0}[-] - [FF0000]{1:n0}", won, lost); }
