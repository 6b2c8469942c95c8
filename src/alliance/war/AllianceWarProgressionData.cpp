#include "alliance/war/AllianceWarProgressionData.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "online/records/QV_League.h"

using enum eAllianceWarStates;

AllianceWarProgressionData::AllianceWarProgressionData(const QV_League& league) {
    if (league.extrasConfigs.empty()) return;
    auto time = [&](const char* name) {  // limited, so that calculations with an absurd time don't overflow
        return std::clamp<std::int64_t>(league.extrasConfigs.front()[name].Long(), 0, 1'000'000'000'000);
    };
    enlist_end_ts = time("enlist_end_ts");
    match_end_ts = time("match_end_ts");
    defense_end_ts = time("defense_end_ts");
    war_end_ts = time("war_end_ts");
    reward_end_ts = time("reward_end_ts");
}

eAllianceWarStates AllianceWarProgressionData::StatusAt(std::int64_t now) const {
    for (eAllianceWarStates status : {ENLISTING, MATCHMAKING, DEFENSE, BATTLE, RESULT})
        if (now <= EndOf(status)) return status;
    return END;
}

std::int64_t AllianceWarProgressionData::EndOf(eAllianceWarStates status) const {
    switch (status) {
        case ENLISTING:
            return enlist_end_ts;
        case MATCHMAKING:
            return match_end_ts;
        case DEFENSE:
            return defense_end_ts;
        case BATTLE:
        case BYE_CONDITION:
            return war_end_ts;
        default:
            return reward_end_ts;
    }
}
