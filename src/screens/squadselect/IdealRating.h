#pragma once
#include "engine/widgets/Widgets.h"

enum class eGameMode : int;

// How strong a team a map asks for: red where the one that the player would send there is weaker. 0: that isn't known.
void ShowIdealRating(UILabel& label, int rating, eGameMode mode);
