#include "screens/objectives/GoalsDoor.h"

#include "app/GameManager.h"
#include "characters/GameParts.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "online/frontend/AsyncGameManager.h"
#include "screens/events/PanelMenuObjectivesEvents.h"

GoalsDoor GoalsDoor::Find(const char* nameKey) {
    int opensAt = GameVariables::Instance().PvEEventUnlockLevel;
    if (GameParts::AccountLevel() < opensAt) return {.text = Localize("k_UNLOCK_AT_LEVEL", opensAt)};
    if (!AsyncGameManager::IsNoTGuest()) return {.text = Localize(nameKey), .needsName = true};
    return {};
}

void GoalsDoor::AskForName() {
    if (!AsyncGameManager::Instance) return;
    auto named = [] {
        GameManager::Instance->CheckForNewEvents(true);
        PanelMenuObjectivesEvents::OnQuestRefreshEvent();
    };
    if (AsyncGameManager::Instance->IsLoginCreated(named)) named();
}
