#pragma once
#include "engine/base/Enum.h"

// What the AI decides between. A column of a decision row is the choice of that number.
ENUM(MajorChoice, NONE = -1,
     LP,       // light attack, or a light combo after an attack
     HP_MID,   // heavy attack at medium range, or a heavy combo after an attack
     HP_FAR,   // heavy attack from afar
     COUNTER,  // what answers the opponent's current attack
     SPECIAL, BLOCK, DASH_FORWARD, DASH_BACKWARD, MOVE_FORWARD, MOVE_BACKWARD, IDLE,
     SIDE_STEP,  // dodge
     MAX)
ENUM(eRobotBehavior, Agg, Def, AggDef, DefAgg)
ENUM(eRipOffLevel, VeryLow, Low, Medium, High, VeryHigh)
