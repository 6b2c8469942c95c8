#pragma once
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class MapPlace;
class MatchUp;

// If too few of the player's robots can fight, all of them are repaired.
namespace FreeRepair {

bool IsDue(const MatchUp& match);
bool IsDue(const MapPlace& place);
// Whether the player would get a free repair of all robots after leaving this fight now: by giving up, or by closing
// the game.
bool IsDueAfterGivingUp();
bool IsDueAfterClosing();
void RepairAll();
// Before another try on a map of the player's own: repairs all robots if too few can fight. True if it has repaired
// any.
bool ForNextTry(const MapPlace& place);

// The repaired robots with their health before the repair.
using Healths = std::vector<std::pair<Ptr<CharacterDetails>, float>>;
Healths TakeRepaired();
void Exchange(Healths& healths);  // swaps the health in the list with that of the robots

}  // namespace FreeRepair
