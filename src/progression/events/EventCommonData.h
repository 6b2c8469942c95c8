#pragma once
#include "core/TextRecord.h"

struct EventCommonData {
    int m_pveEventWinStreak = 0, m_pveEventHighestWinStreak = 0;
    int m_pveEventLosingStreak = 0, m_pveEventHighestLosingStreak = 0;
    FIELDS(m_pveEventWinStreak, m_pveEventHighestWinStreak, m_pveEventLosingStreak, m_pveEventHighestLosingStreak)

    std::string Pack() const { return TextRecord::Pack(*this, "8;"); }
    void Load(std::string_view text) { TextRecord::Load(text, *this, "8;"); }
};
