#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "player/items/RewardItem.h"

ENUM(RewardStatus, LOCKED, UNLOCKED, CLAIMED, NONE)
ENUM(DispatchType, WAIT_TO_COLLECT, CONTINOUS)  // the next one counts from the last claim, or from the last one's time

// ---- a calendar, as its content file tells it ----
//
// Such files are written by hand. Whatever else stands in them nobody reads.

struct QV_RawRewardData {   // one day
    std::string key;        // "Day 3"
    bool isDoubler = true;  // a film may double it
    ::RewardItem RewardItem;
    FIELDS_SOME(key, isDoubler, RewardItem)
};
struct QV_RewardSetData {
    std::vector<QV_RawRewardData> RewardsList;
    FIELDS(RewardsList)
};
// By date it holds from its first date, or the calendar's start, until before its last; between such sets one without
// dates holds, which waits for the player when he stays away. Its lists follow one another, and after the last one
// comes the second half of them again. In a row they follow one another, too.
struct QV_RewardSetDataCollection {
    std::string SetKey = "set_0", ResetKey = "set_0";  // with which set the row begins anew from here
    std::string StartDate, EndDate;
    std::vector<QV_RewardSetData> SetDataCollection;
    FIELDS(SetKey, ResetKey, StartDate, EndDate, SetDataCollection)
};
struct QV_DailyRewardConfig {
    bool IsCalendarBased = false;  // one a day; else a row, which breaks when he stays away
    DispatchType DeliveryType = DispatchType::WAIT_TO_COLLECT;
    std::int64_t DailyRewardUnlockInterval = 57600;      // of a row: from one reward to the next
    std::int64_t DailyRewardUserReturnDuration = 86400;  // the length of a day; of a row: how long a reward waits
    std::string CycleRestartSetKey = "set_0";            // of a row: what follows its last set
    std::string StartTime;                               // the days are counted from here
    std::string RewardTitle;                             // the key of its name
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

// ---- how far the player has come in it ----
//
// Only that: the set's dates and what follows it are the content's, which may have changed by the next start. Whether
// he has ever begun it the times say, not a note on this machine, where others may play too.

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
    bool m_HasUnlocked = false;  // one waits to be claimed
    QV_RewardSaveSetDataCollection RewardSet;
    std::string ID = "NewSave_String_Identifier";
    std::int64_t NextRewardUnlockTimestamp = 0;  // when the last one was claimed
    std::int64_t UserReturnTimestamp = 0;        // of a row: since when one waits
    FIELDS(m_HasUnlocked, RewardSet, ID, NextRewardUnlockTimestamp, UserReturnTimestamp)
};
