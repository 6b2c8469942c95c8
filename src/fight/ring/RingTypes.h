#pragma once
#include "engine/base/Enum.h"

// What a key, button or gesture asks the robot to do. MOVE_1 is its dearest card.
ENUM(eButton, RIGHT_SWIPE, TAP, MOVE_1, MOVE_2, MOVE_3, CHARGE, DUMMY_1, BLOCK, DASH_BACK, DASH_FORWARD,
     RIGHT_SWIPE_FAR, DASH_FORWARD_FAR, TAUNT, TAG, MAX)
constexpr bool IsCard(eButton button) { return button >= eButton::MOVE_1 && button <= eButton::MOVE_3; }

ENUM(eMoveType, DASH_FOWARD, DASH_BACKWARD, TAP, SWIPE, CHARGE, BLOCK, SPECIAL_MOVE, IDLE, SWIPE_FAR, DASH_FORWARD_FAR,
     UNBLOCKABLE, SIGNATURE, SUPER, TAUNT, TAG_TRANSITION, AUTO_MOVE, MAX)
ENUM(eChargeType, NONE, CHARGE_GRAB, CHARGE_PUNCH, CHARGE_KICK, MAX)
ENUM(eCardBlockableType, UNBLOCKABLE, BLOCKABLE, TAG_TRANSITION)
ENUM(eLoopType, NONE, STANDING_DAZED, LADDER, IRISH_WHIP, STANDING_BEHIND, TOP_ROPE_GROUND, TURNBUCKLE, CRAB_START, MAX)
// How a robot is kept down at the end. `Generic` is a pin, with a count of three. The later ones are holds in which it
// can give up.
ENUM(ePinType, None, Generic, Sleeper, LegLock, ArmBar, MAX = 43)

// What a movement is used for.
ENUM(eReversalResult, NONE, LOOP, SUCCESS, COUNTER, REVERSE, INIT_1, PIN, BASIC, INTRO, WIN, INIT_2, REACTION_REVERSE,
     LOOP_DAMAGE, MAX)
ENUM(eBasicMoveType, NONE, T2T_ATTACK_TAP, T2T_ATTACK_SWIPE, TRANSITION, TAG_TRANSITION_OUT, CHARGE, TAUNT,
     TAG_TRANSITION_IN, MAX)

// `Open`: the robot can't guard for a while. From `Holding` on, both robots act together.
ENUM(eRingRole, Free, Striking, Gripping, Guarding, Taunting, Reeling, Open, Dodging, Down, Away, Holding, Held,
     Performing, Pinning, Pinned)

ENUM(eRingOutcome, Missed, Guarded, Parried, Landed)
