#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
class EntryEligibilty;
class EpisodeData;
enum class eGameMode : int;

// `able` are the player's robots that may fight, the strongest first.
int RatingToSend(eGameMode mode, const std::vector<Ptr<CharacterDetails>>& able);

// Writes the team rating that a map recommends, or "-". Returns false if the player's team is weaker. Without rules all
// robots may enter.
bool ShowIdealRating(UILabel& label, const EpisodeData& map, int difficulty, float grown, eGameMode mode,
                     const EntryEligibilty* rules = nullptr);
