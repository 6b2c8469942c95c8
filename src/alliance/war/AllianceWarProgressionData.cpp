#include "alliance/war/AllianceWarProgressionData.h"

#include "engine/base/Json.h"
#include "online/records/QV_League.h"

using enum eAllianceWarStates;

AllianceWarProgressionData::AllianceWarProgressionData(const QV_League& league) {
    if (league.extrasConfigs.empty()) return;
    const QV_ExtrasConfig& times = league.extrasConfigs.front();
    enlist_end_ts = times["enlist_end_ts"].Long();
    match_end_ts = times["match_end_ts"].Long();
    defense_end_ts = times["defense_end_ts"].Long();
    war_end_ts = times["war_end_ts"].Long();
    reward_end_ts = times["reward_end_ts"].Long();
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
