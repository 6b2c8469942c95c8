#pragma once
#include <cstdint>

#include "engine/scene/Time.h"

// The clock for timers, expiry dates and saved times, in seconds since 1970 (UTC). It follows the machine's clock until
// the service has sent the time. From then on it adds the time that the program has been running.
namespace GameClock {

std::int64_t Seconds();
// Sets the time that the service has sent. `asked` is when the request was sent. With 0 seconds, the clock follows the
// machine again.
void SetServer(std::int64_t seconds, double asked = engine::Time::Unscaled());
// A time from another source. It is used until the service has sent one.
void Suggest(std::int64_t seconds);
// Limits a time from outside to the years 1970 to 9999.
std::int64_t Limit(std::int64_t seconds);
// Corrects a time that was stored earlier. A time in the future was stored while the clock was wrong. The right one is
// unknown then, so this returns 0 (long ago).
std::int64_t Past(std::int64_t moment, std::int64_t now = Seconds());
void SetTest(std::int64_t seconds);  // stops the clock at this time; 0 starts it again

}  // namespace GameClock
