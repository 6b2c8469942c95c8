#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The pages of the objectives screen, in the order of its tabs.
ENUM(eObjectivesState, NONE = -1, SEASON, QUEST, ACHIEVEMENTS)

// Events of the objectives screen.
struct PanelMenuObjectivesEvents {
    static Event<eObjectivesState> OnObjectivesAttemptChangeStateEvent;
    static Event<> OnObjectivesRefreshEvent;  // the numbers on its tabs may have changed
    static Event<> OnQuestRefreshEvent;       // the current quests or their progress have changed

    static inline Event<bool /*true: to buy it, false: to read about it*/> OnSeasonPassPressed;
    static inline Event<> OnQuestBoardPressed;
};
