#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/daily/QV_DailyRewardManager.h"

// The calendars of daily rewards, with the player's progress in each. A content file lists them.
class QV_DailyReward {
public:
    // Reads the calendars at the first call; the player's save must be there by then.
    static QV_DailyReward& Instance();
    // Sets the saved progress of a calendar. `key` is its field in the save.
    static void Load(const std::string& key, const std::string& saved);
    static void Reset();

    std::vector<Ptr<QV_DailyRewardManager>> DailyRewardManager;  // replaced when another save is loaded

    void Update();
    std::vector<Ptr<QV_DailyRewardManager>> Running() const;
    bool CurrentRewardUnlocked() const;                         // at least one calendar has a reward to claim
    std::vector<const QV_DailyRewardManager*> Waiting() const;  // calendars with a reward to claim
    // Claims all rewards that wait, multiplied by `times` and rounded down. Returns what the player has got, and saves.
    std::vector<RewardItem> ClaimRewards(float times = 1);
    static std::string SaveString(const std::string& key);
    // Progress in calendars that have no field of their own in the save, by calendar.
    static engine::OrderedMap<std::string, std::string> SaveOthers();
    static void LoadOthers(const engine::OrderedMap<std::string, std::string>& saved);

private:
    QV_DailyReward();
};
