#pragma once
#include <cstdint>

#include "engine/scene/Time.h"

// The time in seconds since 1970 (UTC), corrected by the service's clock.
namespace GameClock {

std::int64_t Seconds();
// `asked` is when the request was sent. With 0 seconds, the clock follows the machine again.
void SetServer(std::int64_t seconds, double asked = engine::Time::Unscaled());
// For a time from another source. It doesn't replace a time from the service.
void Suggest(std::int64_t seconds);
// Limits a time from outside to the years 1970 to 9999.
std::int64_t Limit(std::int64_t seconds);
// Returns a stored time, but at most `now`. 0 if it is more than a minute ahead, because the clock was wrong then.
std::int64_t Past(std::int64_t moment, std::int64_t now = Seconds());
void SetTest(std::int64_t seconds);  // stops the clock at this time; 0 starts it again

}  // namespace GameClock
