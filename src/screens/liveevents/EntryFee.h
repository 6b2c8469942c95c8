#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

namespace EntryFee {

// Asks the player for the price of a live event. False: he doesn't want to pay it or can't, or the event is over.
void Ask(Ptr<EventData> event, int price, const char* use, Callback<bool> done);

}  // namespace EntryFee
