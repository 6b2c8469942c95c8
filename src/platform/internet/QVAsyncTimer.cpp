#include "platform/internet/QVAsyncTimer.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/base/Text.h"

std::int64_t QVAsyncTimer::UpdateTime() {
    std::int64_t now = GameClock::Seconds();
    return m_TimeLeftInSeconds = m_TimeInSeconds < 1 || now < 1 ? 0 : m_TimeInSeconds - now;
}

bool QVAsyncTimer::LastAtMost(std::int64_t seconds, std::int64_t more) {
    const std::int64_t latest = GameClock::Seconds() + seconds;
    if (m_TimeInSeconds <= latest + more) return false;
    m_TimeInSeconds = latest;
    return true;
}

std::int64_t QVAsyncTimer::Shorten(std::int64_t seconds) {
    seconds = std::clamp<std::int64_t>(UpdateTime(), 0, seconds);
    m_TimeInSeconds -= seconds, m_TimeLeftInSeconds -= seconds;
    return seconds;
}

bool QVAsyncTimer::IsExpired() const { return m_TimeInSeconds >= 0 && m_TimeInSeconds < GameClock::Seconds(); }

std::string QVAsyncTimer::FormattedTime(std::int64_t seconds) {
    if (seconds < 1) return "0s";
    TimeSpan time = TimeSpan::FromMilliseconds(seconds * 1000);
    if (time.Days() > 0) return FormatText("{0}d {1}h {2}m", time.Days(), time.Hours(), time.Minutes());
    if (time.Hours() > 0) return FormatText("{0}h {1}m {2}s", time.Hours(), time.Minutes(), time.Seconds());
    if (time.Minutes() > 0) return FormatText("{0}m {1}s", time.Minutes(), time.Seconds());
    return FormatText("{0}s", time.Seconds());
}

std::string QVAsyncTimer::ToldTime(std::int64_t seconds) {
    std::int64_t minutes = std::max<std::int64_t>((seconds + 59) / 60, 1), hours = minutes / 60;
    if (hours >= 24) return FormatText(hours % 24 ? "{0}d {1}h" : "{0}d", hours / 24, hours % 24);
    if (hours > 0) return FormatText(minutes % 60 ? "{0}h {1}m" : "{0}h", hours, minutes % 60);
    return FormatText("{0}m", minutes);
}
