#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Fields.h"

enum class eVersusMode : int;

// A player's counters for versus fights, for each kind of match. The balance (Adj_WinLoseCount) grows with every win
// and falls with every defeat, up to a limit.
struct PvPStatsData {
    int Winstreak_1v1 = 0, LossStreak_1v1 = 0, HighestWinstreak_1v1 = 0, WinCount_1v1 = 0, LoseCount_1v1 = 0,
        Adj_WinLoseCount_1v1 = 0;
    int Winstreak_Tag = 0, LossStreak_Tag = 0, HighestWinsteak_Tag = 0, WinCount_Tag = 0, LoseCount_Tag = 0,
        Adj_WinLoseCount_Tag = 0;
    int Winstreak_Rivals = 0, LossStreak_Rivals = 0, HighestWinsteak_Rivals = 0, WinCount_Rivals = 0,
        LoseCount_Rivals = 0, Adj_WinLoseCount_Rivals = 0;
    std::int64_t RespectPoints_1v1 = 0, RespectPoints_Tag = 0, RespectPoints_Rivals = 0, AllModeTotalRespectPoints = 0;

    int AllWins() const { return WinCount_1v1 + WinCount_Tag + WinCount_Rivals; }
    void Win(eVersusMode mode, int respect);
    void Lose(eVersusMode mode);
    void AddRespect(eVersusMode mode, int respect);

    FIELDS_SOME(Winstreak_1v1, HighestWinstreak_1v1, RespectPoints_1v1, Winstreak_Tag, HighestWinsteak_Tag,
                WinCount_1v1, LoseCount_1v1, WinCount_Tag, LoseCount_Tag, RespectPoints_Tag, RespectPoints_Rivals,
                Winstreak_Rivals, HighestWinsteak_Rivals, WinCount_Rivals, LoseCount_Rivals, AllModeTotalRespectPoints,
                LossStreak_1v1, LossStreak_Rivals, LossStreak_Tag, Adj_WinLoseCount_1v1, Adj_WinLoseCount_Tag,
                Adj_WinLoseCount_Rivals)
    std::string Pack() const;
    void Load(std::string_view text);

private:
    struct Counters {
        int &streak, &lossStreak, &best, &won, &lost, &balance;
        std::int64_t& respect;
        int limit;  // the balance stays between -limit and limit
    };
    Counters Of(eVersusMode mode);
    void CalculateAllModeTotalRespectPoints();
};
