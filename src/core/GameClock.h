#pragma once
#include <cstdint>
#include <functional>

// The one clock that timers, expiries and saved times are measured with: whole seconds since 1970 in universal time.
// The machine's own until the server's time is known.
namespace GameClock {

std::int64_t Seconds();
void SetServer(std::function<std::int64_t()> seconds);  // none: back to the machine's
void SetTest(std::int64_t seconds);                     // stands still there; 0 lets it run again

}  // namespace GameClock
