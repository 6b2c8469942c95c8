#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "player/items/RewardItem.h"

ENUM(RewardStatus, LOCKED, UNLOCKED, CLAIMED, NONE)
// WAIT_TO_COLLECT: the next reward comes some time after the player has claimed the previous one. CONTINOUS: the time
// counts from the moment when the previous one came.
ENUM(DispatchType, WAIT_TO_COLLECT, CONTINOUS)

struct QV_RawRewardData {
    std::string key;        // such as "Day 3"
    bool isDoubler = true;  // the player may multiply this reward by watching an advertisement
    ::RewardItem RewardItem;
    FIELDS_SOME(key, isDoubler, RewardItem)
};
struct QV_RewardSetData {
    std::vector<QV_RawRewardData> RewardsList;
    FIELDS(RewardsList)
};
// A set of rewards, in one or more lists. In a calendar by date, a set with dates is valid from StartDate (if empty,
// from the calendar's start) until EndDate. At other times, a set without dates is used.
struct QV_RewardSetDataCollection {
    std::string SetKey = "set_0", ResetKey = "set_0";  // `ResetKey`: the set of rewards after a broken streak
    std::string StartDate, EndDate;
    std::vector<QV_RewardSetData> SetDataCollection;
    FIELDS(SetKey, ResetKey, StartDate, EndDate, SetDataCollection)
};
struct QV_DailyRewardConfig {
    // True: one reward a day. False: a streak of rewards, which breaks if the player stays away.
    bool IsCalendarBased = false;
    DispatchType DeliveryType = DispatchType::WAIT_TO_COLLECT;
    std::int64_t DailyRewardUnlockInterval = 57600;  // for a streak: seconds from one reward to the next
    // Length of a day in seconds; for a streak: how long a reward can be claimed before the streak breaks.
    std::int64_t DailyRewardUserReturnDuration = 86400;
    // For a streak: the set that follows the last one; empty: the last set's ResetKey.
    std::string CycleRestartSetKey = "set_0";
    std::string StartTime;    // the days, or the intervals between rewards, are counted from here
    std::string RewardTitle;  // text key of the calendar's name
    FIELDS(IsCalendarBased, DeliveryType, DailyRewardUnlockInterval, DailyRewardUserReturnDuration, CycleRestartSetKey,
           StartTime, RewardTitle)
};
namespace daily {
struct QV_RewardData {
    QV_DailyRewardConfig Configuration;
    std::vector<QV_RewardSetDataCollection> DailyRewardSetDataCollection;
    FIELDS(Configuration, DailyRewardSetDataCollection)
};
}  // namespace daily

// One reward in the save. Only its status is saved, not its date or content.

struct QV_RawRewardSaveData {
    RewardStatus status = RewardStatus::LOCKED;
    FIELDS(status)
};
struct QV_RewardSaveSetData {
    std::vector<QV_RawRewardSaveData> RewardsList;
    FIELDS(RewardsList)
};
struct QV_RewardSaveSetDataCollection {
    std::string SetKey;
    std::vector<QV_RewardSaveSetData> SetDataCollection;
    std::int64_t StartDateAndTimeInSeconds = 0;
    FIELDS(SetKey, SetDataCollection, StartDateAndTimeInSeconds)
};
struct QV_DailyRewardSaveData {
    bool m_HasUnlocked = false;
    QV_RewardSaveSetDataCollection RewardSet;
    std::string ID = "NewSave_String_Identifier";
    std::int64_t NextRewardUnlockTimestamp = 0;  // time of the last claim; for CONTINOUS: when the claimed reward came
    std::int64_t UserReturnTimestamp = 0;        // for a streak: since when the next reward has been waiting
    FIELDS(m_HasUnlocked, RewardSet, ID, NextRewardUnlockTimestamp, UserReturnTimestamp)
};
