#pragma once
// Whoever reads or writes a map as JSON includes the lists of all that its records name.
#include "characters/CharacterTypes.h"
#include "characters/MessageTypes.h"
#include "characters/OutfitIds.h"
#include "characters/ShowTypes.h"
#include "characters/SynergyTypes.h"
#include "economy/ItemCategory.h"
#include "economy/ItemTypes.h"
#include "fight/fighter/AbilityTypes.h"
#include "progression/Arenas.h"
#include "progression/MatchKinds.h"
#include "progression/MatchTypes.h"
#include "progression/ProgressionTypes.h"
