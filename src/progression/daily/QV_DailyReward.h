#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/daily/QV_DailyRewardManager.h"

class QV_DailyReward {
public:
    // The first call reads the calendars, and the progress that was loaded.
    static QV_DailyReward& Instance();
    // `key` is the calendar's field in the save.
    static void Load(const std::string& key, const std::string& saved);
    static void Reset();

    std::vector<Ptr<QV_DailyRewardManager>> DailyRewardManager;

    void Update();
    std::vector<Ptr<QV_DailyRewardManager>> Running() const;
    bool CurrentRewardUnlocked() const;
    std::vector<const QV_DailyRewardManager*> Waiting() const;  // calendars with a reward to claim
    // Claims all rewards that wait, multiplied by `times` and rounded down. Returns what the player has got, and saves.
    std::vector<RewardItem> ClaimRewards(float times = 1);
    static std::string SaveString(const std::string& key);
    static engine::OrderedMap<std::string, std::string> SaveOthers();
    static void LoadOthers(const engine::OrderedMap<std::string, std::string>& saved);

private:
    QV_DailyReward();
};
