#pragma once
#include <string>
#include <vector>

#include "engine/base/Result.h"

// The machine's owner plays with the data folder itself. Everybody else is a visitor with a folder inside it. `SitDown`
// lets a visitor play, by a file "here" in the visitor's folder. If several folders have such a file, the latest
// counts.
namespace engine::Seats {

std::string Folder();                // the current player's; changes only when the game restarts
std::vector<std::string> Folders();  // the folders of all players, the owner's first
std::string NewFolder();             // for a player who is new on this machine
bool IsVisitor();                    // true if the current player isn't the machine's owner

// SitDown and GetUp take effect when the game restarts.
Result<void> SitDown(const std::string& folder);
void GetUp();

}  // namespace engine::Seats

namespace Seats = engine::Seats;
