#pragma once
#include "engine/base/Ptr.h"

class EventData;
class MapProgress;
class PvEProgressionData;
enum class eGameMode : int;

// The maps on which the members of an alliance fight together. The code in `alliance` sets these functions.
struct AllianceMaps {
    // The attacked map of a war, or the alliance's own one (ALLIANCE_DEFENSE); null before the game has started.
    static inline MapProgress* (*OfWar)(eGameMode mode) = nullptr;
    // A new record of the player's progress in an alliance's event, whose map is loaded.
    static inline Ptr<PvEProgressionData> (*OfEvent)(EventData& event) = nullptr;
};
