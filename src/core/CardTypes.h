#pragma once
#include "engine/base/Enum.h"

ENUM(eCardTier, NONE, BASIC, SP_CHARGE, SP_SHARED, SP_SIGNATURE, SP_SUPER, TAG_TRANSITION, AUTO_MOVE, MAX)

// Names of the robots' moves. In ring fights, a card describes each move.
ENUM(eMyButton, NONE, Dash_Back, Dash_Fwd, Dash_Fwd_Far, Taunt_Generic_1, Block, Charge_In, Charge_Attack, Charge_1,
     Charge_2, Charge_3, EXTRA_6, Tap_1, Tap_2, Tap_3, Tap_4, Tap_5, Tap_6, Tap_7, Tap_8, Tap_9, Tap_10, EXTRA_7,
     EXTRA_8, EXTRA_9, EXTRA_10, Swipe_1, Swipe_2, Swipe_3, Swipe_4, Swipe_5, Swipe_6, Swipe_7, Swipe_8, Swipe_9,
     Swipe_10, EXTRA_11, EXTRA_12, EXTRA_13, EXTRA_14, Tag_In, Tag_Out, EXTRA_15, EXTRA_16, Signature_Zaduzod,
     Signature_Scrapyard, Signature_Precision, Signature_Combat, Signature_Hitech, Signature_Underground,
     Shared_Zaduzod, Shared_Scrapyard, Shared_Precision, Shared_Combat, Shared_Hitech, Shared_Underground,
     Super_Zaduzod, Super_Scrapyard, Super_Precision, Super_Combat, Super_Hitech, Super_Underground, Throw_Out,
     Cage_Out, Tandem_Blow, Ladder_Attempt = 302, MAX = 556)
