/*
 * Measures the time between calls with a clock reading kept in the settings, so the span outlasts
 * a session. Enabled starts the routine, which calls first and waits afterwards; Update starts it
 * again after a leap of over 30 seconds.
 */
#include "core/Timer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"

void Timer::Enabled() {
    seen_ = GameClock::Seconds();
    if (updateRate > 0) RestartRoutine("UpdateSeconds", UpdateSeconds());
}

void Timer::Update() {
    constexpr std::int64_t Leap = 30;
    std::int64_t now = GameClock::Seconds(), before = std::exchange(seen_, now);
    if (std::abs(now - before) > Leap) Enabled();
}

Routine Timer::UpdateSeconds() {
    for (;; co_await Seconds(updateRate)) {
        double delta = GetDeltaSeconds();
        for (auto* timed : Object().GetAll<ITimer>()) timed->TimelyUpdate(delta);
    }
}

double Timer::GetDeltaSeconds() const {
    std::int64_t now = GameClock::Seconds(), last = ParseLong(Settings::GetText(timePrefsKey), now);
    Settings::SetText(timePrefsKey, std::to_string(now));
    // A clock that was set back gives 0, not a negative span.
    return double(std::max<std::int64_t>(now - last, 0));
}
