#pragma once
#include "engine/base/Enum.h"

// The actions that the AI chooses from. They are also the columns of its decision tables, by number.
ENUM(MajorChoice, NONE = -1,
     LP,       // light attack, or a light combo after an attack
     HP_MID,   // heavy attack at medium range, or a heavy combo after an attack
     HP_FAR,   // heavy attack from afar
     COUNTER,  // the counter to the opponent's current attack
     SPECIAL, BLOCK, DASH_FORWARD, DASH_BACKWARD, MOVE_FORWARD, MOVE_BACKWARD, IDLE, SIDE_STEP, MAX)
ENUM(eRobotBehavior, Agg, Def, AggDef, DefAgg)
ENUM(eRipOffLevel, VeryLow, Low, Medium, High, VeryHigh)
