#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
class EntryEligibilty;
class EpisodeData;
enum class eGameMode : int;

// Of the team that the player would send there, when these of his robots may fight, the strongest first.
int RatingToSend(eGameMode mode, const std::vector<Ptr<CharacterDetails>>& able);

// How strong a team a map asks for: red where the one that the player would send there is weaker. 0: that isn't known.
// Without rules everybody may go. Whether his is strong enough.
bool ShowIdealRating(UILabel& label, const EpisodeData& map, int difficulty, float grown, eGameMode mode,
                     const EntryEligibilty* rules = nullptr);
