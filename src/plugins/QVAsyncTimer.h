#pragma once
#include <cstdint>
#include <string>

// Counts down to a moment of the game's clock.
class QVAsyncTimer {
public:
    std::int64_t TimeInSeconds() const { return m_TimeInSeconds; }
    void SetTimeInSeconds(std::int64_t end) { m_TimeInSeconds = end; }
    std::int64_t TimeLeftInSeconds() const { return m_TimeLeftInSeconds; }
    void SetTimeLeftInSeconds(std::int64_t left) { m_TimeLeftInSeconds = left; }

    std::int64_t UpdateTime();  // gives the seconds left, below 0 once the end has passed
    bool IsExpired() const;     // a timer without an end never is
    std::string TimeStr() const;

private:
    std::int64_t m_TimeInSeconds = -1;  // the end, in seconds since 1970
    std::int64_t m_TimeLeftInSeconds = 0;
};
