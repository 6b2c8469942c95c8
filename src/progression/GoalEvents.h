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
    struct PlaceOnBoard {
        std::string board;  // its id; empty where none is known
        double score = 0, rank = 0;
    };

    static inline Event<const Quest&, const TaskBase&, int /*times done just now*/> OnTaskProgress;
    static inline Event<const Quest&, const TaskBase&, bool /*bonus*/, bool /*by himself*/> OnTaskClaimed;
    // Of a season, one after another; -1 tasks before: the game has just looked for the first time.
    static inline Event<const Quest&, int /*open before*/, int /*open now*/> OnTasksUnlocked;
    static inline Event<const AchivementBase&> OnAchieved;
    static inline Event<const EventData&, int /*from 1 on*/> OnMilestoneReached;  // its prize may come later
    static inline Event<EventData&, int /*from 1 on*/, const Rewards&> OnMilestoneRewarded;
    static inline Event<EventData&, const PlaceOnBoard&, const Rewards&> OnPlaceRewarded;
    // An alliance's place that the player gets nothing for, since he has not helped.
    static inline Event<const EventData&, const PlaceOnBoard&> OnPlaceUnpaid;
    static inline Event<const EventData&, const PlaceOnBoard&> OnPlaceWithoutPrize;  // of an alliance's season
    static inline Event<const EventData&, double> OnScoreRefused;                    // more than one fight can bring
    static inline Event<const std::string& /*calendar*/, int /*from 1 on*/, const RewardItem&> OnDayRewarded;
    static inline Event<const RewardItem&> OnDayMultiplied;  // by a film
};
