#include "hub/ForceUpdateManager.h"

#include "config/Localization.h"
#include "config/services/QVGameUpdateManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "ui/PopupManager.h"

void ForceUpdateManager::InitForceUpdate() {
    const GameUpdateConfigData& update = QVGameUpdateManager::CheckForGameUpdate();
    m_GameUpdateCheckCompleted = !update.IsVersionChanged;
    if (!update.IsVersionChanged) return;
    isDecided_ = false;
    update.Fetch({this, &ForceUpdateManager::Decide});
}

void ForceUpdateManager::Decide(bool isWhole) {
    if (m_GameUpdateCheckCompleted || std::exchange(isDecided_, true)) return;
    if (isWhole || QVGameUpdateManager::GetConfigData().IsForceUpdate) Ask();
    else {
        Log::Debug("Updates", "it isn't offered: its texts or pictures are not all here");
        m_GameUpdateCheckCompleted = true;
    }
}

void ForceUpdateManager::Ask() {
    const GameUpdateConfigData& update = QVGameUpdateManager::GetConfigData();
    auto text = [&](const char* key) { return update.GetLocalizedValueForKey(key, Localize(key)); };
    bool mayWait = !update.IsForceUpdate;
    std::string accept = text("k_BUTTON_UPDATE");
    PopupManager::Ask(mayWait ? "PanelPopupYesNo" : "PanelPopupOk", "ForceUpdate",
                      {.title = text("k_POP_UPDATE_HEADER"),
                       .body = text(mayWait ? "k_POP_UPDATE_OFFERED" : "k_POP_UPDATE"),
                       .left = mayWait ? Localize("k_BUTTON_SKIP") : "",
                       .center = accept,
                       .right = accept,
                       .picture = update.GetImage(),
                       .blockBackKey = true},
                      {this, [this](const std::string&, PopupButtonClick button, PopUpBase* shown) {
                           if (button != PopupButtonClick::LeftButtonClick) return QVGameUpdateManager::OpenAppStore();
                           QVGameUpdateManager::GetConfigData().SetSkipUpdateValue(true);
                           PopupManager::Instance->DeactivatePopup(shown);
                           m_GameUpdateCheckCompleted = true;
                       }});
}
