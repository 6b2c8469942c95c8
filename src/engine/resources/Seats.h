#pragma once
#include <string>
#include <vector>

#include "engine/base/Result.h"

// Several people can play on one machine, each with a folder of their own. The machine's owner has the data folder
// itself. Everybody else is a visitor with a folder inside it. `SitDown` lets a visitor play, by a file "here" in the
// visitor's folder. If several folders have such a file, the latest counts. `GetUp` removes it, which works on a full
// disk too.
namespace engine::Seats {

std::string Folder();                // the current player's; changes only when the game restarts
std::vector<std::string> Folders();  // the folders of all players, the owner's first
std::string NewFolder();             // for a player who is new on this machine
bool IsVisitor();                    // true if the current player isn't the machine's owner

// Both take effect when the game restarts. If `GetUp` can't remove the file, the player still counts as gone until the
// program ends.
Result<void> SitDown(const std::string& folder);
void GetUp();

}  // namespace engine::Seats

namespace Seats = engine::Seats;
