#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

struct AllianceSeasonRecord;
struct EventCommonData;

// What the player has done over all live events. `PlayerProgressionData` holds and saves it.
struct EventRecords {
    static inline EventRecords* Instance = nullptr;  // of the current player

    Ptr<EventCommonData> m_pveCommonData, m_allianceEventCommonData;
    Ptr<AllianceSeasonRecord> m_AllianceSeasonData;
    // Points that a leaderboard hasn't received yet, by "mode|league|alliance".
    OrderedMap<std::string, std::string> ScoreValidation;
};
