#pragma once
#include "engine/base/Enum.h"

// The words of a ring fight, which is decided by holds, by answers to them, and by counts of the referee.

// What a robot's hands ask of it, whatever key, button or gesture it came by. MOVE_1 is its dearest card.
ENUM(eButton, RIGHT_SWIPE, TAP, MOVE_1, MOVE_2, MOVE_3, CHARGE, DUMMY_1, BLOCK, DASH_BACK, DASH_FORWARD,
     RIGHT_SWIPE_FAR, DASH_FORWARD_FAR, TAUNT, TAG, MAX)
constexpr bool IsCard(eButton button) { return button >= eButton::MOVE_1 && button <= eButton::MOVE_3; }

// --- cards
ENUM(eMoveType, DASH_FOWARD, DASH_BACKWARD, TAP, SWIPE, CHARGE, BLOCK, SPECIAL_MOVE, IDLE, SWIPE_FAR, DASH_FORWARD_FAR,
     UNBLOCKABLE, SIGNATURE, SUPER, TAUNT, TAG_TRANSITION, AUTO_MOVE, MAX)
ENUM(eChargeType, NONE, CHARGE_GRAB, CHARGE_PUNCH, CHARGE_KICK, MAX)
ENUM(eCardBlockableType, UNBLOCKABLE, BLOCKABLE, TAG_TRANSITION)
// How the other one is held; each has its own pair of clips.
ENUM(eLoopType, NONE, STANDING_DAZED, LADDER, IRISH_WHIP, STANDING_BEHIND, TOP_ROPE_GROUND, TURNBUCKLE, CRAB_START, MAX)
// How he is kept down at the end. From 2 on they are holds in which he gives up: those that robots have movements for.
ENUM(ePinType, None, Generic, Sleeper, LegLock, ArmBar, MAX = 43)

// --- moves
// What a move is for in the exchange.
ENUM(eReversalResult, NONE, LOOP, SUCCESS, COUNTER, REVERSE, INIT_1, PIN, BASIC, INTRO, WIN, INIT_2, REACTION_REVERSE,
     LOOP_DAMAGE, MAX)
ENUM(eBasicMoveType, NONE, T2T_ATTACK_TAP, T2T_ATTACK_SWIPE, TRANSITION, TAG_TRANSITION_OUT, CHARGE, TAUNT,
     TAG_TRANSITION_IN, MAX)

// What a robot is about. Up to `Open` it may be hit; from `Holding` on both do one thing together.
ENUM(eRingRole, Free, Striking, Gripping, Guarding, Taunting, Reeling, Open, Dodging, Down, Away, Holding, Held,
     Performing, Pinning, Pinned)

// What becomes of a blow.
ENUM(eRingOutcome, Missed, Guarded, Parried, Landed)
