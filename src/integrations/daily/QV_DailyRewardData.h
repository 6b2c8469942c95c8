#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "economy/RewardItem.h"
#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(RewardStatus, LOCKED, UNLOCKED, CLAIMED, NONE)

// ---- a calendar, as its content file tells it ----

struct QV_RawRewardData {  // one day
    std::string key;       // "Day 3"
    ::RewardItem RewardItem;
    FIELDS_SOME(key, RewardItem)
};
struct QV_RewardSetData {
    std::vector<QV_RawRewardData> RewardsList;
    FIELDS(RewardsList)
};
// Holds from its first date until before its last. Between such sets one without dates holds: it waits for the player
// when he stays away, and begins again after its last reward.
struct QV_RewardSetDataCollection {
    std::string SetKey = "set_0", StartDate, EndDate;
    std::vector<QV_RewardSetData> SetDataCollection;
    FIELDS(SetKey, StartDate, EndDate, SetDataCollection)
};
struct QV_DailyRewardConfig {
    std::int64_t DailyRewardUserReturnDuration = 86400;  // the length of a day
    std::string StartTime;                               // the days are counted from here
    std::string RewardTitle;                             // the key of its name
    FIELDS(DailyRewardUserReturnDuration, StartTime, RewardTitle)
};
struct QV_RewardData {
    QV_DailyRewardConfig Configuration;
    std::vector<QV_RewardSetDataCollection> DailyRewardSetDataCollection;
    FIELDS(Configuration, DailyRewardSetDataCollection)
};

// ---- how far the player has come in it ----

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
    FIELDS(m_HasUnlocked, RewardSet, ID, NextRewardUnlockTimestamp)
};
