#pragma once
// All enums that the records of a map use. Sources that read or write a map as JSON include this file.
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
