#pragma once
#include <string>
#include <vector>

#include "engine/base/Result.h"

// Several people may play on one machine, each in a folder of his own, which no other's sign-in ever touches. The owner
// has the data folder itself; who signs in at his machine gets one inside it. While a file "here" lies in that one he
// sits there, and of several the last to sit down plays. So to sit down is to write one file, and to get up is to
// remove it, for which there is room on a full disk, too.
namespace engine::Seats {

std::string Folder();                // of who plays; the same until the program starts over
std::vector<std::string> Folders();  // everybody's, the owner's first
std::string NewFolder();             // for who hasn't played here yet
bool IsVisitor();                    // somebody else has the machine back when he gets up

Result<void> SitDown(const std::string& folder);  // both count from the next start on
void GetUp();                                     // where nothing can be removed, until the program ends

}  // namespace engine::Seats

namespace Seats = engine::Seats;
