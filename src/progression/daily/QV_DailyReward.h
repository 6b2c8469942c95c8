#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/daily/QV_DailyRewardManager.h"

// The calendars of the daily rewards, with the player's progress in each. The content's index names them.
class QV_DailyReward {
public:
    static QV_DailyReward& Instance();  // reads them when it is first asked for, once the save is there
    static void Load(const std::string& key, const std::string& saved);  // of that calendar, from another save
    static void Reset();

    std::vector<Ptr<QV_DailyRewardManager>> DailyRewardManager;  // another save brings new ones

    void Update();
    std::vector<Ptr<QV_DailyRewardManager>> Running() const;
    bool CurrentRewardUnlocked() const;                         // of any
    std::vector<const QV_DailyRewardManager*> Waiting() const;  // to be claimed
    // All that wait, so many times, rounded down; returns them, saved.
    std::vector<RewardItem> ClaimRewards(float times = 1);
    static std::string SaveString(const std::string& key);
    static engine::OrderedMap<std::string, std::string> SaveOthers();  // by calendar
    static void LoadOthers(const engine::OrderedMap<std::string, std::string>& saved);

private:
    QV_DailyReward();
};
