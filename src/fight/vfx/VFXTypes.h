#pragma once
#include "engine/base/Enum.h"

// Effects of arenas, weapons and props, in groups of a hundred: hits, abilities, arenas, impacts on the ground.
ENUM(eVFXName, None, Weak, Medium, Heavy, Block, Ability_1 = 100, Ability_2, Ability_3, Ability_4, Ability_5, Ability_6,
     Ability_7, Ability_8, Ability_9, Ability_10, Ability_11, Ability_12, Ability_13, Ability_14, Ability_15,
     Ability_16, Ability_17, Arena_Sparkles = 200, Arena_Smoke, Arena_Fire, Arena_Confetti, Arena_Money,
     FX_Ground_Impact_Normal = 300, FX_Ground_Impact_Heavy, FX_Ground_Impact_Light, MAX = 443)
// Points in an arena where effects can play. An arena may have only some of them.
ENUM(eVFXArenaDocks, Turnbuckles, Ramp1, Ramp2, Ramp3, Ramp4, Stage_L1, Stage_L2, Stage_L3, Stage_L4, Stage_R1,
     Stage_R2, Stage_R3, Stage_R4, Ceiling_L2, Ceiling_L1, Ceiling_C, Ceiling_R2, Ceiling_R1, Stadium_L, Stadium_R,
     LightRig_L1, LightRig_L2, LightRig_L3, LightRig_L4, LightRig_C, LightRig_R1, LightRig_R2, LightRig_R3, LightRig_R4,
     Jumbotron_L2, Jumbotron_L1, Jumbotron_C, Jumbotron_R2, Jumbotron_R1, Smoke, Ring_Up, RingSide_L, RingSide_R,
     RingCenter, MAX)
