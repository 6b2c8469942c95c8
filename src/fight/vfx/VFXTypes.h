#pragma once
#include "engine/base/Enum.h"

// Effects of the older fight engine, in blocks of a hundred: blows and moves, abilities, arenas, impacts on the ground.
ENUM(eVFXName, None, Weak, Medium, Heavy, Block, Ability_1 = 100, Ability_2, Ability_3, Ability_4, Ability_5, Ability_6,
     Ability_7, Ability_8, Ability_9, Ability_10, Ability_11, Ability_12, Ability_13, Ability_14, Ability_15,
     Ability_16, Ability_17, Arena_Sparkles = 200, Arena_Smoke, Arena_Fire, Arena_Confetti, Arena_Money,
     FX_Ground_Impact_Normal = 300, FX_Ground_Impact_Heavy, FX_Ground_Impact_Light, MAX = 443)
ENUM(eVFXType, None = -1, PartBreakVFX, HitVFX)
