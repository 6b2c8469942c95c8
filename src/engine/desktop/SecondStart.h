#pragma once
#include <optional>
#include <string>

// One game a player. A second start tells the first what it was asked for, and ends. It goes through the player's
// folder, so that it needs nothing of the desktop.
namespace engine::SecondStart {

struct Call {
    std::string wish;   // empty: only to the front
    std::string token;  // the desktop's leave to come to the front; empty where it gives none
};

void Listen(const std::string& folder);  // from now on
// False where nobody listens, or where he who does hasn't taken the call after so many seconds.
bool Tell(const std::string& folder, const Call& call, double patience);
bool IsHeard(const std::string& folder);  // somebody listens
std::optional<Call> Heard();              // the oldest that nobody has taken yet
std::string Token();                      // what the desktop gave to this start
void Become(const Call& call);            // this program ends, and the game starts in its place

}  // namespace engine::SecondStart

namespace SecondStart = engine::SecondStart;
