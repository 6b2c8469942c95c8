#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Event.h"

class AchivementBase;
class EventData;
class Quest;
class RewardItem;
class TaskBase;

// What the player reaches outside fights, and what it brings him. Each is told when it is given.
struct GoalEvents {
    using Rewards = std::vector<RewardItem>;

    static inline Event<const Quest&, const TaskBase&, int /*times done just now*/> OnTaskProgress;
    static inline Event<const Quest&, const TaskBase&, bool /*bonus*/, bool /*by himself*/> OnTaskClaimed;
    static inline Event<const AchivementBase&> OnAchieved;
    static inline Event<EventData&, int /*from 1 on*/, const Rewards&> OnMilestoneRewarded;
    static inline Event<EventData&, std::int64_t /*place*/, const Rewards&> OnPlaceRewarded;
    static inline Event<const std::string& /*calendar*/, int /*from 1 on*/, const RewardItem&> OnDayRewarded;
};
