#pragma once
#include "engine/base/Event.h"

// Points that the player has won for the alliance and that the service hasn't confirmed.
namespace UnconfirmedFight {

void Settle(Callback<bool> answer);  // `answer` gets false if the next fight must wait for the service

}
