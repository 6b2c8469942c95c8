#pragma once
#include <utility>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class MapPlace;
class MatchUp;

// If too few of the player's robots can fight, the repair robot Bolts repairs all of them. So the player can go on.
namespace FreeRepair {

bool IsDue(const MatchUp& match);
bool IsDue(const MapPlace& place);  // too few robots can fight at this place
void RepairAll();
// Before another try at a place: repairs all of the player's robots if too few can fight. True if it has repaired any.
bool ForNextTry(const MapPlace& place);

// The repaired robots with their health before. The page before the fight uses the list to show the repair.
using Healths = std::vector<std::pair<Ptr<CharacterDetails>, float>>;
Healths TakeRepaired();
void Exchange(Healths& healths);  // swaps the health in the list with that of the robots

}  // namespace FreeRepair
