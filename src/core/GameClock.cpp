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
double toldAt = 0, askedAt = 0;  // running time, also of the latest question that was answered
bool byService = false;
}  // namespace

std::int64_t Seconds() {
    if (fixed) return fixed;
    return told > 0 ? told + std::int64_t(Time::Unscaled() - toldAt) : DateTime::Now().UnixSeconds();
}

std::int64_t Sound(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 0, 253'402'300'799); }

// By some seconds the service may put the clock right at any time.
std::int64_t Past(std::int64_t moment, std::int64_t now) {
    constexpr std::int64_t Correction = 60;
    return moment > now + Correction ? 0 : std::min(moment, now);
}

// Each answer of the service is dated, in whole seconds, and has been on its way for a while: so the clock is never
// behind it, and ahead by no more than that. One from before the machine slept may come after the newer one.
void SetServer(std::int64_t seconds, double asked) {
    constexpr std::int64_t Earliest = 1'000'000'000, Rounding = 3;  // a service that has lost its clock says 1970
    if (seconds != 0 && seconds < Earliest) return;                 // what is known goes on
    seconds = Sound(seconds);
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

// A few seconds more or less are only the way that the answer took.
void Hear(std::int64_t seconds) {
    if (byService || seconds < 1 || std::abs(seconds - Seconds()) <= 10) return;
    SetServer(seconds);
    byService = false;
}

void SetTest(std::int64_t seconds) { fixed = seconds; }

}  // namespace GameClock
