#include "screens/alliance/PanelMenuAllianceLocked.h"

#include "app/GameTypes.h"
#include "fight/menu/MenuManagerEvents.h"
#include "screens/events/PanelMenuSubNavigationEvents.h"
#include "ui/UIManager.h"

LAYOUT_CLASS(PanelMenuAllianceLocked);

void PanelMenuAllianceLocked::PrepareEnablePanel(bool) {
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(-1, {}, {});
    UIManager::OnMenuSubstateChangeEvent(0);
    MenuManagerEvents::OnStageBackgroundEvent(eGameMode::ALLIANCE_EVENT);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
}
