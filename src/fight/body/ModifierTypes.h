#pragma once
#include "engine/base/Enum.h"

// What a move can bring into a fight besides the fighters: parts torn off a robot, weapons, and props. Each name is
// that of its file, too. "_player" is the form on the player's robot.
ENUM(eModifierTypes, NONE, Scrapyard_Ripoff_3_LHand_mod, Scrapyard_Ripoff_3_RHand_mod,
     Scrapyard_Ripoff_3_LHand_mod_player, Scrapyard_Ripoff_3_RHand_mod_player, Scrapyard_Ripoff_3_Head_mod,
     Scrapyard_Ripoff_3_Head_mod_player, Scrapyard_Ripoff_2_LHand_mod, Scrapyard_Ripoff_2_RHand_mod,
     Scrapyard_Ripoff_2_LHand_mod_player, Scrapyard_Ripoff_2_RHand_mod_player, Underground_RipOff_1_RHand_mod,
     Underground_RipOff_1_RHand_mod_player, TitleVictory_1_mod, Hitech_RipOff_3_Head_mod,
     Hitech_RipOff_3_Head_mod_player, Underground_RipOff_1_Head_mod, Underground_RipOff_1_Head_mod_player,
     Underground_RipOff_3_Head_mod, Underground_RipOff_3_Head_mod_player, Combat_RipOff_1_Head_mod,
     Combat_RipOff_1_Head_mod_player, Zaduzod_RipOff_3_Head_mod, Zaduzod_RipOff_3_Head_mod_player,
     Precision_RipOff_2_Head_mod, Precision_RipOff_2_Head_mod_player, Scrapyard_RipOff_3_Head_mod,
     Scrapyard_RipOff_3_Head_mod_player, Precision_RipOff_3_Head_mod, Precision_RipOff_3_Head_mod_player,
     Hitech_RipOff_2_Head_mod, Hitech_RipOff_2_Head_mod_player, Underground_RipOff_2_Head_mod,
     Underground_RipOff_2_Head_mod_player, Zaduzod_RipOff_2_Head_mod, Zaduzod_RipOff_2_Head_mod_player,
     Scrapyard_RipOff_1_Head_mod, Scrapyard_RipOff_1_Head_mod_player, Precision_RipOff_1_Head_mod,
     Precision_RipOff_1_Head_mod_player, Combat_RipOff_2_Head_mod, Combat_RipOff_2_Head_mod_player,
     Combat_RipOff_3_Head_mod, Combat_RipOff_3_Head_mod_player, Hitech_RipOff_1_Head_mod,
     Hitech_RipOff_1_Head_mod_player, Gravecaller_Zaduzod_SpecialMoves_6_Weapon_mod,
     Gravecaller_Zaduzod_SpecialMoves_6_Weapon_mod_player, Hitech_RipOff_4_Head_mod, Hitech_RipOff_4_Head_mod_player,
     Precision_RipOff_5_Head_mod, Precision_RipOff_5_Head_mod_player, Scrapyard_RipOff_4_Head_mod,
     Scrapyard_RipOff_4_Head_mod_player, Underground_RipOff_4_Head_mod, Underground_RipOff_4_Head_mod_player,
     Underground_RipOff_5_Head_mod, Underground_RipOff_5_Head_mod_player, Underground_RipOff_6_Head_mod,
     Underground_RipOff_6_Head_mod_player, Hitech_RipOff_5_Head_mod, Hitech_RipOff_5_Head_mod_player,
     Scrapyard_Ripoff_5_RHand_mod, Scrapyard_Ripoff_5_RHand_mod_player, Zaduzod_RipOff_5_Head_mod,
     Zaduzod_RipOff_5_Head_mod_player, Zaduzod_RipOff_5_LHand_mod, Zaduzod_RipOff_5_RHand_mod,
     Zaduzod_RipOff_5_LHand_mod_player, Zaduzod_RipOff_5_RHand_mod_player, Unique_Wolmar_RipOff_Head_mod,
     Unique_Wolmar_RipOff_Head_mod_player,
     // props of the older engine's moves, by the move that uses them
     ScoopPowerslam_Table, DivingElbowDrop_Chair = 74, Ladder_Break = 103, MAX = 162)
ENUM(eModifierState, NONE, ENABLE, DISABLE, Clip_1, Clip_2, Clip_3, Clip_4, EFFECT_ONLY, Clip_5, Clip_6, MAX)
ENUM(eModifierHelpers, None, Mod_00, Mod_01, Mod_02, Mod_03, Mod_04, Mod_05, Mod_06, Mod_07, Mod_08, Mod_09, Mod_10,
     Mod_11, Mod_12, Mod_13, Mod_14, Mod_15)
