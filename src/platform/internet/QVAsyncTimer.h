#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Fields.h"

// A countdown to a moment of the game's clock. It doesn't run by itself: `UpdateTime` returns the current value.
class QVAsyncTimer {
public:
    static constexpr std::int64_t NotSet = -1;

    std::int64_t m_TimeInSeconds = NotSet;  // the end, in seconds since 1970
    std::int64_t m_TimeLeftInSeconds = 0;   // at the last update; negative after the end

    std::int64_t TimeInSeconds() const { return m_TimeInSeconds; }
    void SetTimeInSeconds(std::int64_t end) { m_TimeInSeconds = end; }

    std::int64_t UpdateTime();
    // If more than `seconds` + `more` are left, the clock was wrong: starts again with `seconds`, and returns true.
    // Pass `WrongZone` as `more` if the player would lose something when the countdown starts again.
    bool LastAtMost(std::int64_t seconds, std::int64_t more = 0);
    static constexpr std::int64_t WrongZone = 86400;
    std::int64_t Shorten(std::int64_t seconds);  // brings the end nearer by up to `seconds`; returns by how much
    bool IsExpired() const;
    std::string TimeStr() const { return FormattedTime(m_TimeLeftInSeconds); }

    // Returns texts such as "2d 3h 4m", "3h 4m 5s", "4m 5s" and "5s", or "0s" if nothing is left.
    static std::string FormattedTime(std::int64_t seconds);
    // For texts that aren't updated: "2d 3h", "2d", "3h 4m", "3h" or "4m". Seconds count as a whole minute.
    static std::string ToldTime(std::int64_t seconds);

    FIELDS(m_TimeInSeconds, m_TimeLeftInSeconds)
};
