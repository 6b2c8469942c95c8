#pragma once
#include "engine/base/Ptr.h"

class EpisodeData;
class EventData;

Ptr<EpisodeData> ReadMapOf(const EventData& event);  // null if the event has no map that can be read
