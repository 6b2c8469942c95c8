#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class EventData;

// The quests of the live events. They come with the live events; until then there are none.
class QuestSystemManager {
public:
    void Initialize() {}
    void ResetAllData() { m_QuestEventDataList.clear(); }
    void UpdateQuestTasksTimers() {}

    std::vector<Ptr<EventData>> m_QuestEventDataList;
};
