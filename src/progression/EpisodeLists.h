#pragma once
// Whoever reads or writes a map as JSON includes the lists of all that its records name.
#include "core/AbilityTypes.h"
#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "core/MatchTypes.h"
#include "core/ProgressionTypes.h"
#include "core/ShowTypes.h"
#include "core/SynergyTypes.h"
#include "fight/match/MatchKinds.h"
#include "robots/MessageTypes.h"
#include "robots/OutfitIds.h"
