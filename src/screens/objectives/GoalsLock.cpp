#include "screens/objectives/GoalsLock.h"

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "progression/quests/Quest.h"
#include "progression/quests/QuestSystemManager.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"

GoalsLock GoalsLock::Find(const char* nameKey) {
    if (!Quest::AreShown())
        return {.text = Localize("k_UNLOCK_AT_LEVEL", GameVariables::Instance().PvEEventUnlockLevel)};
    if (!AsyncGameManager::IsNoTGuest()) return {.text = Localize(nameKey), .needsName = true};
    return {};
}

void GoalsLock::AskForName() {
    if (!AsyncGameManager::Instance) return;
    auto named = [] {
        GameManager::Instance->CheckForNewEvents(true);
        PanelMenuObjectivesEvents::OnQuestRefreshEvent();
    };
    if (AsyncGameManager::Instance->IsLoginCreated(named)) named();
}

void GoalsLock::See(Quest& quest) {
    if (quest.m_QuestVisited) return;
    quest.MarkVisited();
    PanelMenuPlayerEvents::OnObjectivesRefreshEvent();
    PanelMenuObjectivesEvents::OnObjectivesRefreshEvent();
}
