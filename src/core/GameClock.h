#pragma once
#include <cstdint>

#include "engine/scene/Time.h"

// The time in seconds since 1970 (UTC), corrected by the service's clock.
namespace GameClock {

std::int64_t Seconds();
// Sets the time that the service has sent. `asked` is when the request was sent. With 0 seconds, the clock follows the
// machine again.
void SetServer(std::int64_t seconds, double asked = engine::Time::Unscaled());
// A time from a source other than the service. It is ignored if the service has sent one.
void Suggest(std::int64_t seconds);
// Limits a time from outside to the years 1970 to 9999.
std::int64_t Limit(std::int64_t seconds);
// Corrects a time that was stored earlier. One that is more than a minute in the future gives 0 (long ago), because the
// clock was wrong when it was stored.
std::int64_t Past(std::int64_t moment, std::int64_t now = Seconds());
void SetTest(std::int64_t seconds);  // stops the clock at this time; 0 starts it again

}  // namespace GameClock
