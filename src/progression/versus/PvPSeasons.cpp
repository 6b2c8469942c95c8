#include "progression/versus/PvPSeasons.h"

#include <algorithm>
#include <cmath>

#include "progression/events/EventData.h"
#include "progression/versus/PvPProgressionData.h"

void PvPSeasons::Add(int points) {
    if (Active() && Active()->ValidateDeltaScore(points) < 1) return;
    Seasons::Add(eGameMode::PVP_SEASONS, points);
    if (Ptr<EventData> season = Active())
        PvPProgressionData::Own().m_EventSpecificDataHandler.Of(*season).m_RepectPoints =
            std::llround(std::max(0.0, season->Score()));
}
