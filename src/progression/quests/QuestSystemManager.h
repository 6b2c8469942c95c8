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

// The quests: live events with tasks. What the player does reaches the tasks of all that run.
class QuestSystemManager : public engine::Tracked, public OneARun<QuestSystemManager> {
public:
    ~QuestSystemManager() { ExpireMark(); }
    void Initialize();              // hears what the player does
    void UpdateQuestTasksTimers();  // once a second in the menu: joins new quests, and gives what others have brought
    void OnFightEnd();              // the same for those that run

    static bool AreShown();                     // what was done before they open counts all the same
    List<EventData> GetAllValidQuests() const;  // without the season's
    Quest* GetValidSeasonQuest() const;         // null when there is none
    int GetNewQuestCount() const;
    int GetSeasonQuestBadgeCount(bool passOwned) const;  // rewards that wait

private:
    void Tell(eQuestTaskTypes kind, std::array<int, 7> values, float amount = 1) { Tell({kind, values, amount}); }
    void Tell(const TaskEvent& done);
    void HearFights();
    void HearUpgrades();

    std::vector<TaskEvent> _doneWithoutAccount;  // in this run; the first quests that come count it
};
