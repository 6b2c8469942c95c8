#pragma once
#include "engine/base/Ptr.h"

class EventData;
enum class eGameMode : int;

// A season runs for weeks beside the other events of its mode, and gathers their points: for prizes on the way, and for
// a place among the others at its end.
namespace Seasons {

Ptr<EventData> Active(eGameMode mode);    // none between two seasons
Ptr<EventData> Previous(eGameMode mode);  // the last one that has ended, while the service still tells of it
void Join(eGameMode mode);                // the one that runs, once
void Add(eGameMode mode, int points);

}  // namespace Seasons
