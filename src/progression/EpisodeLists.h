#pragma once
// Whoever reads or writes a map as JSON includes the lists of all that its records name.
#include "fight/match/MatchKinds.h"
#include "robots/MessageTypes.h"
#include "robots/OutfitIds.h"
#include "types/AbilityTypes.h"
#include "types/Arenas.h"
#include "types/CharacterTypes.h"
#include "types/ItemCategory.h"
#include "types/ItemTypes.h"
#include "types/MatchTypes.h"
#include "types/ProgressionTypes.h"
#include "types/ShowTypes.h"
#include "types/SynergyTypes.h"
