#pragma once
#include "engine/base/Ptr.h"

class EpisodeData;
class EventData;

Ptr<EpisodeData> ReadMapOf(const EventData& event);  // a new copy; none when its plan has none that can be read
