#include "core/LocalTime.h"

#include <ctime>

#include "core/GameClock.h"

DateTime LocalTime() {
    std::time_t now = GameClock::Seconds();
    std::tm clock{};
    localtime_r(&now, &clock);
    return DateTime::FromUnixSeconds(now + clock.tm_gmtoff);
}
