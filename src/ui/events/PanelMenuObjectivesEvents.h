#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// In the order of the screen's tabs.
ENUM(eObjectivesState, NONE = -1, SEASON, QUEST, ACHIEVEMENTS)

struct PanelMenuObjectivesEvents {
    static Event<eObjectivesState> OnObjectivesAttemptChangeStateEvent;
    static Event<> OnObjectivesRefreshEvent;
    static Event<> OnQuestRefreshEvent;

    static inline Event<bool /*true: to buy it, false: to read about it*/> OnSeasonPassPressed;
    static inline Event<> OnQuestBoardPressed;
};
