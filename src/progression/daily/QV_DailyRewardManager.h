#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "progression/daily/QV_DailyRewardData.h"

// A calendar of rewards. By date: on each day, the next reward of the current set can be claimed, and missed days
// aren't made up for. As a streak: each reward can be claimed some hours after the last one, and a player who waits too
// long starts again with the first.
class QV_DailyRewardManager {
public:
    QV_DailyRewardManager(std::string name, daily::QV_RewardData definition, std::string_view saved);
    const std::string key;  // name of the calendar's content file

    void Update() { UpdateTo(Now()); }
    bool HasStarted() const { return today.set; }
    const std::vector<QV_RawRewardData>& RewardsList() const;
    RewardStatus Status(int day) const;
    int DayNumber(int day) const;                  // from the day's key: a second week may begin with "Day 8"
    int CurrentReward() const;                     // index of the next reward to be claimed
    std::optional<RewardItem> NextReward() const;  // the reward that waits, or else the next one; none if none follows
    bool IsRow() const { return !data.Configuration.IsCalendarBased; }
    // Seconds that the player has left to claim the reward before the streak breaks; 0: this isn't a streak, or no
    // reward waits.
    std::int64_t BreaksInSeconds() const;
    bool HasAllClaimed() const { return CurrentReward() >= int(RewardsList().size()); }
    bool CurrentRewardUnlocked() const { return HasStarted() && save.m_HasUnlocked; }
    int Month() const;          // 1 to 12 for a set of rewards with dates; 0 for others
    int DaysRemaining() const;  // days on which a reward can still be claimed
    std::int64_t ResetsInSeconds() const;
    // Seconds until the next reward can be claimed; 0: one can be now, or none follows.
    std::int64_t NextInSeconds() const;
    // Seconds until this day's reward can be claimed, if the player misses no day; 0: it can be, or has been.
    std::int64_t SecondsUntil(int day) const;
    const std::string& RewardTitle() const { return data.Configuration.RewardTitle; }

    std::optional<RewardItem> ClaimReward();  // none if no reward waits
    std::string SaveString() const;

private:
    struct Period {
        const QV_RewardSetDataCollection* set = nullptr;
        std::int64_t start = 0, end = 0;  // `end` 0: the set counts until its last reward is claimed
    };
    static std::int64_t Now();
    void UpdateTo(std::int64_t now);
    Period Find(std::int64_t now) const;
    void UpdateByDate(std::int64_t now);
    void UpdateRow(std::int64_t now);
    void Begin(const std::string& set);
    void GoOn();
    int List() const;  // index of the last list in the save; the set may have fewer lists
    std::int64_t ClaimTime() const;
    std::int64_t NextInRow() const;
    std::int64_t Day(std::int64_t time) const;
    std::vector<QV_RawRewardSaveData>& Saved();
    void ExtendSaved();

    daily::QV_RewardData data;
    QV_DailyRewardSaveData save;
    std::int64_t firstDay = 0;
    Period today;
};
