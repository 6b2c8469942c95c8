#pragma once
#include <vector>

#include "core/OneARun.h"
#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"
#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"
#include "progression/quests/TaskDefinition.h"

class EventData;
class Quest;

// The quests: live events with tasks. What the player does counts for the tasks of all running quests.
class QuestSystemManager : public engine::Tracked, public OneARun<QuestSystemManager> {
public:
    ~QuestSystemManager() { ExpireMark(); }
    void Initialize();
    // Joins new quests, and gives rewards that are due.
    void UpdateQuestTasksTimers();
    void OnFightEnd();

    List<EventData> GetAllValidQuests() const;  // running quests, without that of the season
    Quest* GetValidSeasonQuest() const;         // null if there is none
    engine::Json Pack() const;
    void Load(const engine::Json& saved);

    int GetNewQuestCount() const;
    int GetRewardCount(bool passOwned) const;  // rewards of the season's quest that can be claimed
    // Like GetRewardCount(), but at least 1 until the player has opened the season.
    int GetSeasonQuestBadgeCount(bool passOwned) const;
    int GetBadgeCount() const;  // number on the badge for new quests and for the season together

private:
    void Tell(const TaskEvent& done);
    void Keep(TaskEvent done);
    void HearFights();
    void HearUpgrades();

    // What a player without an account does while no quest is running. The first quests that start will count it.
    struct Action {
        TaskEvent each;
        double times = 0;
        FIELDS(each, times)
    };
    std::vector<Action> doneWithoutAccount_;
};
