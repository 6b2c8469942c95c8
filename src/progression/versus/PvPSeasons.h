#pragma once
#include "core/GameTypes.h"
#include "progression/events/Seasons.h"

namespace PvPSeasons {

inline Ptr<EventData> Active() { return Seasons::Active(eGameMode::PVP_SEASONS); }
inline void Join() { Seasons::Join(eGameMode::PVP_SEASONS); }
void Add(int points);

}  // namespace PvPSeasons
