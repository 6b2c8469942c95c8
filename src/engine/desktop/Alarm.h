#pragma once
#include <cstdint>
#include <string>

// Starts the game at a given time, even if it is closed then. The timer can end with the player's desktop session.
namespace engine::Alarm {

// False without systemd. Checked only once.
bool IsPossible();
bool Set(std::int64_t unixSeconds, const std::string& argument);

}  // namespace engine::Alarm

namespace Alarm = engine::Alarm;
