#pragma once
#include "core/GameTypes.h"
#include "progression/events/Seasons.h"

// The versus season. It adds up the points from versus fights, except duels and sponsored events.
namespace PvPSeasons {

inline Ptr<EventData> Active() { return Seasons::Active(eGameMode::PVP_SEASONS); }
inline void Join() { Seasons::Join(eGameMode::PVP_SEASONS); }
void Add(int points);

}  // namespace PvPSeasons
