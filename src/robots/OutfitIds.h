#pragma once
#include "engine/base/Enum.h"

// A robot's outfit, as the number in saves. The names are only in Outfits.cpp, so that a new outfit rebuilds just that
// file.
enum class eCharOutFitIDs : int { None };
const engine::EnumTable& EnumTableOf(eCharOutFitIDs);
