#pragma once
#include "engine/base/Event.h"

// Points of the player for the alliance that the service hasn't confirmed. Those that have never arrived are sent again
// before the next fight.
namespace UnconfirmedFight {

void Settle(Callback<bool> answer);  // false: still unconfirmed, so the fight must wait

}
