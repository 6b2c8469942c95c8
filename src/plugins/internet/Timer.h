#pragma once
#include <chrono>
#include <cstdint>
#include <mutex>
#include <optional>

#include "engine/base/Dates.h"
#include "engine/base/Event.h"

class ResponseHeader;

namespace Internet {

// The time as the outside world tells it, in milliseconds since 1970: a known time plus what a steady clock has
// measured since. The machine's own time until one is known. Safe from every thread.
class Timer : public engine::Tracked {
public:
    bool IsInitialized() const;
    void StartStopwatch(std::int64_t serverTime);
    // A running clock moves only for a difference of more than ten seconds, unless forced.
    void SetServerTimeInMillis(std::int64_t time, bool force = false);
    bool ShouldUpdate(std::int64_t time) const;
    void StopStopwatch();  // back to the machine's time

    std::int64_t CurrentMilliSeconds() const;
    std::int64_t CurrentTimeInSeconds() const { return CurrentMilliSeconds() / 1000; }
    DateTime CurrentDateTime() const { return DateTime::FromUnixMilliseconds(CurrentMilliSeconds()); }

    // Asks the time sources, `attempts` times at most, and answers on the main thread: 0 or less when none told.
    void RefreshCurrentTimeFromServer(engine::Callback<std::int64_t> callback, int attempts = 3, int timeoutInSec = 5);

private:
    using Clock = std::chrono::steady_clock;
    mutable std::mutex mutex_;
    std::optional<Clock::time_point> start_;
    std::int64_t initialServerTime_ = 0;
};

}  // namespace Internet
