#include "core/Timer.h"

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"

void Timer::Enabled() {
    if (updateRate > 0) StartRoutine(UpdateSeconds());
}

Routine Timer::UpdateSeconds() {
    for (;;) {
        double passed = GetDeltaSeconds();  // one reading, the same for all
        for (ITimer* timed : Object().GetAll<ITimer>()) timed->TimelyUpdate(passed);
        co_await Seconds(updateRate);
    }
}

double Timer::GetDeltaSeconds() const {
    std::int64_t now = GameClock::Seconds();
    std::int64_t last = ParseLong(Settings::GetText(timePrefsKey), now);
    Settings::SetText(timePrefsKey, std::to_string(now));
    return double(now - last);
}
