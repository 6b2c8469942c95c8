#pragma once
#include "engine/widgets/Widgets.h"

class EntryEligibilty;
enum class eGameMode : int;

// Of the team that the player would send there.
int RatingToSend(eGameMode mode, const EntryEligibilty* rules = nullptr);

// How strong a team a map asks for: red where the one that the player would send there is weaker. 0: that isn't known.
// Without rules everybody may go.
void ShowIdealRating(UILabel& label, int rating, eGameMode mode, const EntryEligibilty* rules = nullptr);
