#pragma once
#include "engine/base/Enum.h"

// What a robot wears, by the number that saves keep. The code speaks of none by name: Outfits.cpp lists them all, so
// that a new one rebuilds that file only.
enum class eCharOutFitIDs : int { None };
const engine::EnumTable& EnumTableOf(eCharOutFitIDs);
