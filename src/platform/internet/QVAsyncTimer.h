#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Fields.h"

// Counts down to a moment of the game's clock. It does not tick by itself: its owner updates it when it wants to know.
class QVAsyncTimer {
public:
    static constexpr std::int64_t NotSet = -1;

    std::int64_t m_TimeInSeconds = NotSet;  // the end
    std::int64_t m_TimeLeftInSeconds = 0;   // at the last update; below 0 once the end has passed

    std::int64_t TimeInSeconds() const { return m_TimeInSeconds; }
    void SetTimeInSeconds(std::int64_t end) { m_TimeInSeconds = end; }

    std::int64_t UpdateTime();  // the seconds left
    // What takes so long at most, and has more left, began while the clock was ahead: it begins now. True when it does.
    // What the player would lose by that isn't touched for some hours more: the clock may be behind, until the machine
    // knows where it is.
    bool LastAtMost(std::int64_t seconds, std::int64_t more = 0);
    static constexpr std::int64_t WrongZone = 86400;
    std::int64_t Shorten(std::int64_t seconds);  // by so many, or as many as are left: these
    bool IsExpired() const;
    std::string TimeStr() const { return FormattedTime(m_TimeLeftInSeconds); }

    // "2d 3h 4m", "3h 4m 5s", "4m 5s", "5s"; "0s" when nothing is left.
    static std::string FormattedTime(std::int64_t seconds);
    // For a text in which it doesn't run on: "2d 3h", "3h 4m", "3h", "4m"; up to the next minute.
    static std::string ToldTime(std::int64_t seconds);

    FIELDS(m_TimeInSeconds, m_TimeLeftInSeconds)
};
