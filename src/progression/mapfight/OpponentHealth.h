#pragma once

class CharacterDetails;
class MapPlace;

// The health of the opponents on a map. They keep a part of the damage from the player's earlier tries.
namespace OpponentHealth {

void StoreFull(const MapPlace& place);  // stores full health before the first try
void Restore(const MapPlace& from);     // sets the health of the opponents in the chosen fight
// The share of its health to which an opponent is repaired for the next try, at least.
float PatchedUp(const CharacterDetails& opponent);

}  // namespace OpponentHealth
