#pragma once
#include <string>

#include "engine/base/Fields.h"

class EventData;
class EventSpecificDataHandler;
struct PvPStatsData;
enum class eVersusMode : int;

// A player's wins and defeats in one versus mode, or in one event.
struct VersusRecord {
    int best = 0, streak = 0, won = 0, lost = 0;
    FIELDS(best, streak, won, lost)

    void Count(bool isWon);
    std::string Fights() const;  // wins and defeats, as labels show them
    static VersusRecord Of(eVersusMode mode, const PvPStatsData& stats, const EventSpecificDataHandler& events,
                           const EventData* event);
};
