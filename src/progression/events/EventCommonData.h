#pragma once
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/base/Text.h"

// The player's streaks over all live events of a kind.
class EventCommonData {
public:
    int m_pveEventWinStreak = 0, m_pveEventLosingStreak = 0;

    std::string Pack() const { return fmt::format("{}8;{}8;", m_pveEventWinStreak, m_pveEventLosingStreak); }
    void Load(std::string_view text) {
        auto fields = Split(text, "8;");
        if (fields.size() < 2) return;
        m_pveEventWinStreak = ParseInt(fields[0], 0);
        m_pveEventLosingStreak = ParseInt(fields[1], 0);
    }
};
