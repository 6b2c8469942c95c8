#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The pages of the objectives, in the order of their tabs.
ENUM(eObjectivesState, NONE = -1, SEASON, QUEST, ACHIEVEMENTS)

// What the objectives' screen is told, without its widgets.
struct PanelMenuObjectivesEvents {
    static Event<eObjectivesState> OnObjectivesAttemptChangeStateEvent;
    static Event<> OnObjectivesRefreshEvent;  // what its tabs count has changed
    static Event<> OnQuestRefreshEvent;       // other quests run than before

    static inline Event<bool /*to buy it, else to read about it*/> OnSeasonPassPressed;
    static inline Event<> OnQuestBoardPressed;
};
