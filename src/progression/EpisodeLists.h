#pragma once
// The enums that the records of a map use, for sources that read or write maps as JSON.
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
