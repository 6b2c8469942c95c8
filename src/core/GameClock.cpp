#include "core/GameClock.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Dates.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace GameClock {
namespace {
std::int64_t told = 0, fixed = 0;
// Moments in `Time::Unscaled`: when `told` arrived, and when the newest answer was asked for.
double toldAt = 0, askedAt = 0;
bool byService = false;
}  // namespace

std::int64_t Seconds() {
    if (fixed) return fixed;
    return told > 0 ? told + std::int64_t(Time::Unscaled() - toldAt) : DateTime::Now().UnixSeconds();
}

std::int64_t Limit(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 0, 253'402'300'799); }

// The service may correct the clock by a few seconds at any time, so a moment may be slightly ahead of it.
std::int64_t Past(std::int64_t moment, std::int64_t now) {
    constexpr std::int64_t Correction = 60;
    return moment > now + Correction ? 0 : std::min(moment, now);
}

// The service sends whole seconds, and its answers take a while to arrive. So once it has sent a time, a clock that is
// slightly ahead of an answer stays as it is.
void SetServer(std::int64_t seconds, double asked) {
    // A service that has lost its clock sends a time in 1970.
    constexpr std::int64_t Earliest = 1'000'000'000, Rounding = 3;
    if (seconds != 0 && seconds < Earliest) return;
    seconds = Limit(seconds);
    std::int64_t ahead = Seconds() - seconds, onItsWay = std::int64_t(Time::Unscaled() - asked);
    bool isOvertaken = byService && seconds > 0 && asked <= askedAt;
    if (!isOvertaken) askedAt = asked;
    if (byService && ahead >= 0 && (isOvertaken || ahead <= onItsWay + Rounding)) return;
    static const bool resets = (engine::OnReset([] { told = 0, byService = false; }), true);
    (void)resets;
    if (std::abs(ahead) > 10 && seconds > 0)
        Log::Info("Clock", "it is {}, {} s from what was thought", seconds, -ahead);
    told = seconds, toldAt = Time::Unscaled(), byService = seconds > 0;
}

// Ignores small differences, because the answer took some time to arrive.
void Suggest(std::int64_t seconds) {
    if (byService || seconds < 1 || std::abs(seconds - Seconds()) <= 10) return;
    SetServer(seconds);
    byService = false;
}

void SetTest(std::int64_t seconds) { fixed = seconds; }

}  // namespace GameClock
