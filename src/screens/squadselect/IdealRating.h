#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
class EntryEligibilty;
class EpisodeData;
enum class eGameMode : int;

// The rating of the team that the player would send. `able` are the player's robots that may fight, the strongest
// first.
int RatingToSend(eGameMode mode, const std::vector<Ptr<CharacterDetails>>& able);

// Writes the team rating that a map recommends into `label`, or "-" if it recommends none. Returns false if the
// player's team is weaker. If `rules` is null, all robots may enter the map.
bool ShowIdealRating(UILabel& label, const EpisodeData& map, int difficulty, float grown, eGameMode mode,
                     const EntryEligibilty* rules = nullptr);
