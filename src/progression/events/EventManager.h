#pragma once
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/base/Tracked.h"

class EventData;

// The live events. They come later; until then none runs.
class EventManager : public engine::Tracked {
public:
    static Event<> OnEventManagerInitialized;

    void LateUpdate() {}
    void Clear() { currentEvent = {}; }
    Ptr<EventData> GetEventWRTLeagueID(std::string_view) const { return {}; }

    Ptr<EventData> currentEvent;
};
