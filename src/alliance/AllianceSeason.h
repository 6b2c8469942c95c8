#pragma once
#include "save/KeptRecord.h"

// The player's part in an alliance season. It comes with the alliances; its saved state is kept as it is.
class AllianceSeason : public KeptRecord {};
