#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

namespace EntryFee {

// Asks the player to pay the entry fee of a live event. `done` gets true once it is paid, and false if the player
// refuses or can't pay, or if the event is over.
void Ask(Ptr<EventData> event, int price, const char* use, Callback<bool> done);

}  // namespace EntryFee
