#include "core/GameTypes.h"
#include "fight/menu/MenuManagerEvents.h"
#include "screens/frame/UIManager.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"

// Replaces the alliance screen if the player may not use alliances, for example in some countries.
class PanelMenuAllianceLocked : public PanelBase {
protected:
    void PrepareEnablePanel(bool instant) override;
};

LAYOUT_CLASS(PanelMenuAllianceLocked);

void PanelMenuAllianceLocked::PrepareEnablePanel(bool) {
    PanelMenuSubNavigationEvents::HideTabs();
    UIManager::OnMenuSubstateChangeEvent(0);
    MenuManagerEvents::OnStageBackgroundEvent(eGameMode::ALLIANCE_EVENT);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
}
