#pragma once
#include <string>
#include <string_view>

#include "core/TextRecord.h"

// The player's streaks over all live events of a kind.
class EventCommonData {
public:
    int m_pveEventWinStreak = 0, m_pveEventHighestWinStreak = 0;
    int m_pveEventLosingStreak = 0, m_pveEventHighestLosingStreak = 0;

    std::string Pack() const {
        return TextRecord::JoinEnded("8;", m_pveEventWinStreak, m_pveEventHighestWinStreak, m_pveEventLosingStreak,
                                     m_pveEventHighestLosingStreak);
    }
    void Load(std::string_view text) {
        TextRecord::LoadEnded(text, "8;", m_pveEventWinStreak, m_pveEventHighestWinStreak, m_pveEventLosingStreak,
                              m_pveEventHighestLosingStreak);
    }
};
