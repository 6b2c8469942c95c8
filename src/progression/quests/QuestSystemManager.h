#pragma once
#include <array>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Ptr.h"
#include "engine/base/Tracked.h"
#include "online/records/QV_Types.h"
#include "progression/quests/TaskDefinition.h"

class EventData;
class Quest;
namespace engine {
class Json;
}

// The quests: live events with tasks. What the player does reaches the tasks of all that run.
class QuestSystemManager : public engine::Tracked, public OneARun<QuestSystemManager> {
public:
    ~QuestSystemManager() { ExpireMark(); }
    void Initialize();              // hears what the player does
    void UpdateQuestTasksTimers();  // once a second in the menu: joins new quests, and gives what others have brought
    void OnFightEnd();              // the same for those that run; nobody waits until the service has heard of it

    static bool AreShown();                     // what was done before they open counts all the same
    List<EventData> GetAllValidQuests() const;  // without the season's
    Quest* GetValidSeasonQuest() const;         // null when there is none
    engine::Json Pack() const;
    void Load(const engine::Json& saved);

    int GetNewQuestCount() const;
    int GetRewardCount(bool passOwned) const;            // of the season's goals, that wait for him
    int GetSeasonQuestBadgeCount(bool passOwned) const;  // the same; without any 1 as long as the season is new
    int GetBadgeCount() const;                           // both together

private:
    void Tell(const TaskEvent& done);
    void Keep(TaskEvent done);
    void HearFights();
    void HearUpgrades();

    // What he does before he has an account, while no quest runs. The first that come count it.
    struct Action {
        TaskEvent each;
        double times = 0;
        FIELDS(each, times)
    };
    std::vector<Action> doneWithoutAccount_;
};
