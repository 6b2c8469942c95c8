#pragma once
#include "engine/base/Ptr.h"

class EventData;

// The season of versus: weeks in which every point counts, with its own milestones and board.
namespace PvPSeasons {

Ptr<EventData> Active();  // none between two seasons
void Join();              // the one that runs, once
void Add(int points);

}  // namespace PvPSeasons
