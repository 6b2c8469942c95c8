#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "progression/daily/QV_DailyRewardData.h"

// Rewards for coming back. By date: each day the next one of the present set can be claimed, and days away are not made
// up for. In a row: one follows some hours after the other, and who leaves one lying too long begins anew.
class QV_DailyRewardManager {
public:
    QV_DailyRewardManager(std::string name, daily::QV_RewardData definition, std::string_view saved);
    const std::string key;  // the name of its content file

    void Update() { UpdateTo(Now()); }  // goes on with the time, also offline: he has come back all the same
    bool HasStarted() const { return today.set; }
    const std::vector<QV_RawRewardData>& RewardsList() const;
    RewardStatus Status(int day) const;            // from 0
    int DayNumber(int day) const;                  // as its key says: a second week may begin with "Day 8"
    int CurrentReward() const;                     // the next to be claimed
    std::optional<RewardItem> NextReward() const;  // also of the next round; none where none follows tomorrow
    bool IsRow() const { return !data.Configuration.IsCalendarBased; }
    std::int64_t BreaksInSeconds() const;  // the row, unless he claims what waits; 0: it can't
    bool HasAllClaimed() const { return CurrentReward() >= int(RewardsList().size()); }
    bool CurrentRewardUnlocked() const { return HasStarted() && save.m_HasUnlocked; }
    int Month() const;          // 1 to 12, of a set that holds for some dates only; else 0
    int DaysRemaining() const;  // on which a reward can be claimed, with today
    std::int64_t ResetsInSeconds() const;
    std::int64_t NextInSeconds() const;        // until another one waits; 0: one does, or none follows
    std::int64_t SecondsUntil(int day) const;  // for somebody who misses none; 0: it waits, or is claimed
    const std::string& RewardTitle() const { return data.Configuration.RewardTitle; }

    std::optional<RewardItem> ClaimReward();  // to be given to the player; none when nothing waits
    std::string SaveString() const;

private:
    struct Period {
        const QV_RewardSetDataCollection* set = nullptr;
        std::int64_t start = 0, end = 0;  // no end: until its last reward is claimed
    };
    static std::int64_t Now();
    void UpdateTo(std::int64_t now);
    Period Find(std::int64_t now) const;
    void UpdateByDate(std::int64_t now);
    void UpdateRow(std::int64_t now);
    void Begin(const std::string& set);
    void GoOn();
    int List() const;  // of the set, which the row has reached
    std::int64_t ClaimTime() const;
    std::int64_t NextInRow() const;  // after the one that waits, or the last one
    std::int64_t Day(std::int64_t time) const;
    std::vector<QV_RawRewardSaveData>& Saved();
    void ExtendSaved();  // to all days of the present list

    daily::QV_RewardData data;
    QV_DailyRewardSaveData save;
    std::int64_t firstDay = 0;
    Period today;
};
