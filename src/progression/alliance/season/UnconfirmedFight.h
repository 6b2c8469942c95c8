#pragma once
#include "engine/base/Event.h"

// The player's points for his alliance that the service hasn't confirmed. Those that never arrived are sent again
// before his next fight.
namespace UnconfirmedFight {

void Settle(Callback<bool> answer);  // false: the service still doesn't say

}
