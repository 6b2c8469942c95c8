#pragma once

class EpisodeNode;
class MapPlace;
class MapProgress;

// The energy that the player pays for a node of a map, or for the whole map. It may be given back if there is no fight.
namespace EntryFee {

bool CanPay(const MapPlace& place);
void Pay(const MapPlace& place);  // Also enters the node. Call it only if the player can pay.
// Whether this is the first try at the node since the player began the map; true only once.
bool TakeFirstTry(const EpisodeNode& node);

// Gives back the energy for the node that the player has entered, unless there has been a fight, and undoes the entry.
void GiveBack();
void PaidAtDoor(const MapProgress& map, int energy);  // remembers the energy paid for the whole map
// The part of the energy for the whole map that the player gets back when leaving now: all of it until a fight ends or
// a node is completed, then nothing.
int DueAtDoor(MapProgress& map);
void GiveBackAtDoor(MapProgress& map);
void GiveBackUnfought(MapProgress& map);  // when the player leaves: gives back the energy for the map and the node
void Forget();                            // nothing is given back any more

}  // namespace EntryFee
