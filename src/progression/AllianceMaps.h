#pragma once
#include "engine/base/Ptr.h"

class EventData;
class MapProgress;
class PvEProgressionData;
enum class eGameMode : int;

// Maps that belong to alliances. The code in `alliance` sets these functions.
struct AllianceMaps {
    // For ALLIANCE_DEFENSE the alliance's own map, otherwise the map that the alliance attacks in the current war.
    static inline MapProgress* (*OfWar)(eGameMode mode) = nullptr;
    // Makes a record of the player's progress in an alliance's event.
    static inline Ptr<PvEProgressionData> (*OfEvent)(EventData& event) = nullptr;
};
