/*
 * Adds the time a steady clock has measured to the last known server time, so changing the
 * machine's clock doesn't move a running one. An empty start_ means that no server time is known.
 * The mutex isn't recursive: a method that holds it must not call another that locks it.
 */
#include "plugins/internet/Timer.h"

#include "plugins/internet/QVInternet.h"
#include "plugins/internet/ResponseHeader.h"

namespace Internet {

bool Timer::IsInitialized() const {
    std::lock_guard lock(mutex_);
    return start_.has_value();
}
void Timer::StartStopwatch(std::int64_t serverTime) {
    std::lock_guard lock(mutex_);
    initialServerTime_ = serverTime;
    start_ = Clock::now();
}
void Timer::StopStopwatch() {
    std::lock_guard lock(mutex_);
    start_.reset();
}

std::int64_t Timer::CurrentMilliSeconds() const {
    std::lock_guard lock(mutex_);
    if (!start_) return DateTime::Now().UnixMilliseconds();
    return initialServerTime_ + std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - *start_).count();
}

bool Timer::ShouldUpdate(std::int64_t time) const {
    if (time < 1) return false;
    // With the clock at 50000, a told 60000 changes nothing and 60001 does.
    return !IsInitialized() || std::abs(time - CurrentMilliSeconds()) > 10000;
}
void Timer::SetServerTimeInMillis(std::int64_t time, bool force) {
    // Forcing skips the check for times below 1 as well, so the caller has to make it, as
    // QVTimer::OnTime() does.
    if (force || ShouldUpdate(time)) StartStopwatch(time);
}

void Timer::RefreshCurrentTimeFromServer(engine::Callback<std::int64_t> callback, int attempts, int timeoutInSec) {
    QVInternet::Instance().RefreshTime(this, std::move(callback), attempts, timeoutInSec);
}

}  // namespace Internet
