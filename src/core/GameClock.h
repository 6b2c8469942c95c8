#pragma once
#include <cstdint>

#include "engine/scene/Time.h"

// The one clock that timers, expiries and saved times are measured with: whole seconds since 1970 in universal time.
// The machine's own until the service has told the time, which then goes on with the program's running time.
namespace GameClock {

std::int64_t Seconds();
// It was asked at that running time, and has answered since. 0: back to the machine's.
void SetServer(std::int64_t seconds, double asked = engine::Time::Unscaled());
void Hear(std::int64_t seconds);           // from others who may know: counts until the service itself tells it
std::int64_t Sound(std::int64_t seconds);  // a time that strangers tell, brought between 1970 and the year 9999
// A moment that was noted before. One that lies ahead was noted by a clock that has been put right since: nobody knows
// when it was, so it counts as long ago.
std::int64_t Past(std::int64_t moment, std::int64_t now = Seconds());
void SetTest(std::int64_t seconds);  // stands still there; 0 lets it run again

}  // namespace GameClock
