#include "progression/versus/PvPStatsData.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/TextRecord.h"
#include "core/VersusMode.h"

PvPStatsData::Counters PvPStatsData::Of(eVersusMode mode) {
    const EPISODE_AI_CONFIG& rules = GameVariables::Instance().StoryModeConfig.AIConfig;
    if (mode == eVersusMode::TAG)
        return {Winstreak_Tag, LossStreak_Tag,       HighestWinsteak_Tag, WinCount_Tag,
                LoseCount_Tag, Adj_WinLoseCount_Tag, RespectPoints_Tag,   rules.VersusNewMaxWinLossDiff};
    if (mode == eVersusMode::RIVALS)
        return {Winstreak_Rivals, LossStreak_Rivals,       HighestWinsteak_Rivals, WinCount_Rivals,
                LoseCount_Rivals, Adj_WinLoseCount_Rivals, RespectPoints_Rivals,   rules.RivalsNewMaxWinLossDiff};
    return {Winstreak_1v1, LossStreak_1v1,       HighestWinstreak_1v1, WinCount_1v1,
            LoseCount_1v1, Adj_WinLoseCount_1v1, RespectPoints_1v1,    rules.VersusNewMaxWinLossDiff};
}

void PvPStatsData::Win(eVersusMode mode, int respect) {
    Counters now = Of(mode);
    ++now.won;
    now.best = std::max(now.best, ++now.streak);
    now.lossStreak = 0;
    now.balance = std::min(now.balance + 1, now.limit);
    AddRespect(mode, respect);
}

void PvPStatsData::AddRespect(eVersusMode mode, int respect) {
    Of(mode).respect += respect;
    CalculateAllModeTotalRespectPoints();
}

void PvPStatsData::Lose(eVersusMode mode) {
    Counters now = Of(mode);
    ++now.lost;
    now.streak = 0;
    ++now.lossStreak;
    now.balance = std::max(now.balance - 1, -now.limit);
}

void PvPStatsData::CalculateAllModeTotalRespectPoints() {
    AllModeTotalRespectPoints = RespectPoints_1v1 + RespectPoints_Tag + RespectPoints_Rivals;
}

std::string PvPStatsData::Pack() const { return TextRecord::Pack(*this, "83;"); }

void PvPStatsData::Load(std::string_view text) {
    if (text.empty()) return;
    TextRecord::Load(text, *this, "83;");
    RespectPoints_Rivals = std::max<std::int64_t>(RespectPoints_Rivals, 0);
    if (AllModeTotalRespectPoints < 1) CalculateAllModeTotalRespectPoints();
}
