#pragma once
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

struct AllianceSeasonRecord;
struct EventCommonData;

struct EventRecords {
    static inline EventRecords* Instance = nullptr;

    Ptr<EventCommonData> m_pveCommonData, m_allianceEventCommonData;
    Ptr<AllianceSeasonRecord> m_AllianceSeasonData;
    // Points that the service hasn't confirmed yet, by "mode|league|alliance".
    OrderedMap<std::string, std::string> ScoreValidation;
};
