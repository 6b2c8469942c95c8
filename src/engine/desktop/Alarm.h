#pragma once
#include <cstdint>
#include <string>

// Starts the program once more at a moment when it may be closed, by a timer of the player's own service manager.
// Nothing of ours waits, and nothing stays on the disk: the timer ends with the session.
namespace engine::Alarm {

bool IsPossible();  // there is such a manager; asked once, when the program starts
bool Set(std::int64_t unixSeconds, const std::string& argument);

}  // namespace engine::Alarm

namespace Alarm = engine::Alarm;
