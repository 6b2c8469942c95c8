#include "core/GameClock.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Dates.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace GameClock {
namespace {
std::int64_t told = 0, fixed = 0;
double toldAt = 0;  // running time
bool byService = false;
}  // namespace

std::int64_t Seconds() {
    if (fixed) return fixed;
    return told > 0 ? told + std::int64_t(Time::Unscaled() - toldAt) : DateTime::Now().UnixSeconds();
}

std::int64_t Sound(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 0, 253'402'300'799); }

void SetServer(std::int64_t seconds) {
    seconds = Sound(seconds);
    static const bool resets = (engine::OnReset([] { told = 0, byService = false; }), true);
    (void)resets;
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
