#include "integrations/ForceUpdateManager.h"

#include "config/Localization.h"
#include "config/services/QVGameUpdateManager.h"
#include "ui/PopupManager.h"

void ForceUpdateManager::InitForceUpdate() {
    if (!QVGameUpdateManager::CheckForGameUpdate().IsVersionChanged) {
        m_GameUpdateCheckCompleted = true;
        return;
    }
    // The popup has no other button, and the back key doesn't close it.
    PopupManager::Ask("PanelPopupOk", "ForceUpdate",
                      {.title = Localize("k_POP_FORCE_UPDATE_TITLE"),
                       .body = Localize("k_POP_FORCE_UPDATE_MSG"),
                       .center = Localize("k_BUTTON_UPDATE"),
                       .blockBackKey = true},
                      [](const std::string&, PopupButtonClick, PopUpBase*) { QVGameUpdateManager::OpenAppStore(); });
}
