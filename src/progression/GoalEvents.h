#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"

class AchivementBase;
class EventData;
class Quest;
class RewardItem;
class TaskBase;

struct GoalEvents {
    using Rewards = std::vector<RewardItem>;
    struct PlaceOnBoard {
        std::string board;  // id of the leaderboard; empty if unknown
        double score = 0, rank = 0;
    };

    static inline Event<const Quest&, const TaskBase&, int /*new progress*/> OnTaskProgress;
    static inline Event<const Quest&, const TaskBase&, bool /*bonus*/, bool /*by the player*/> OnTaskClaimed;
    // The number of the quest's open tasks has changed. The first of the two numbers is -1 when the game checks for the
    // first time.
    static inline Event<const Quest&, int /*open before*/, int /*open now*/> OnTasksUnlocked;
    static inline Event<const AchivementBase&> OnAchieved;
    static inline Event<const EventData&, int /*from 1 on*/> OnMilestoneReached;
    static inline Event<EventData&, int /*from 1 on*/, const Rewards&> OnMilestoneRewarded;
    static inline Event<EventData&, const PlaceOnBoard&, const Rewards&> OnPlaceRewarded;
    // The player misses the reward for the alliance's place, because the player hasn't helped or wasn't a member at the
    // end.
    static inline Event<const EventData&, const PlaceOnBoard&> OnPlaceUnpaid;
    // The player has helped the alliance in a season, but the alliance's place gives no reward.
    static inline Event<const EventData&, const PlaceOnBoard&> OnPlaceWithoutPrize;
    // The player has won more points for an alliance's season or war than the event allows at once.
    static inline Event<const EventData&, double> OnScoreRefused;
    static inline Event<const std::string& /*calendar*/, int /*from 1 on*/, const RewardItem&> OnDayRewarded;
    static inline Event<const RewardItem&> OnDayMultiplied;
};
