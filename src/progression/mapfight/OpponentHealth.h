#pragma once

class CharacterDetails;
class MapPlace;

namespace OpponentHealth {

void StoreFull(const MapPlace& place);
void Restore(const MapPlace& from);
// The share of its health to which an opponent is repaired for the next try, at least.
float PatchedUp(const CharacterDetails& opponent);

}  // namespace OpponentHealth
