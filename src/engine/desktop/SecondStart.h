#pragma once
#include <optional>
#include <string>

// Keeps a player from running the game twice. A second start tells the running game which screen to open, then ends.
namespace engine::SecondStart {

struct Call {
    std::string screen;  // the screen to open; empty to only raise the window
    std::string token;   // the desktop's permission to raise the window, if it gives one
};

void Listen(const std::string& folder);
// Returns false if no game is running, or if it hasn't taken the call after `patience` seconds.
bool Tell(const std::string& folder, const Call& call, double patience);
bool IsHeard(const std::string& folder);  // true if a game is running
std::optional<Call> Heard();              // the oldest call that hasn't been read yet
std::string Token();                      // the token that the desktop gave to this start
void Become(const Call& call);            // replaces this program by the game

}  // namespace engine::SecondStart

namespace SecondStart = engine::SecondStart;
