#pragma once
#include "core/CharacterState.h"
#include "core/MoveTypes.h"
#include "engine/base/Enum.h"

ENUM(eRobotType, NONE = -1, USER_ROBOT, OPPONENT_ROBOT)
ENUM(eRobotMaterialType, SKIN, DAMAGE)
ENUM(eWeaponBodyPart, none, L_Clavicle, R_Clavicle, L_Hand, R_Hand, UpperSpine, L_Forearm, Spine2)

ENUM(eGestureEventTypes, none = -1, Tap, Right, Left, Up, Down, MAX)
ENUM(InputControl, None, Left, Right, Up, Down, LeftUp, LeftDown, RightUp, RightDown, LeftPunch, RightPunch, Turbo,
     Block, Special)
ENUM(ANALOG_STATE, NULL_, RIGHT, UP, LEFT, DOWN)

// Quick-time events: the player's robot performs a special move, or is hit by one.
ENUM(eQTEType, DAMAGE_QTE, DEFENCE_QTE)

ENUM(eVfxNames, none, tiny_attack, small_attack, medium_attack, heavy_attack, heavy_attack1, super_heavy_attack,
     extreme_attack, block_spark_2, block_spark_3, trail_effect1 = 13, trail_effect2, trail_effect3, trail_effect4,
     trail_effect4_miss = 19, ripoff_short_circuit, fall_impact_dust, fall_impact, block_spark_2_flip = 25,
     block_spark_3_flip, Small_Attack_1, Medium_Attack_1, Super_Heavy_Attack_1, fall_impact_dust_1, thruster)
// The part of a robot at which an effect is shown.
ENUM(SparkingPartReactant, None, Head, Neck, MiddleBody, LeftKnee, RightKnee, LeftHand, RightHand, LeftFoot, RightFoot,
     LeftClavicle, RightClavicle)

inline constexpr int LayerCharacter = 8, LayerRobot = 10;
inline constexpr float RingHalfLength = 6;  // metres from the middle of the ring to either wall, along the x axis
