#pragma once
#include <cstdint>
#include <string>

// Starts the game at a given time, even if it is closed then, by a timer of the player's systemd. No process of the
// game waits, and no file is written: the timer ends with the player's desktop session.
namespace engine::Alarm {

// False without systemd. Checked once, when the program starts.
bool IsPossible();
bool Set(std::int64_t unixSeconds, const std::string& argument);

}  // namespace engine::Alarm

namespace Alarm = engine::Alarm;
