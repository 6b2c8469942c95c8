#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/services/QVInternet.h"
#include "engine/base/Dates.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "hub/GameManager.h"
#include "online/service/QV_AsyncLeagues.h"
#include "platform/internet/Online.h"
#include "player/TutorialProgressionData.h"
#include "ui/PanelPopupOk.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"

// If there is no connection while the game starts, shows a popup.
void GameManager::WatchNetwork() {
    if (!m_checkInternetWhileStart) return;
    if (networkErrorPopup && Online()) PopupManager::Instance->DeactivatePopup(networkErrorPopup.Get());
    if (networkErrorPopup || Online() || !PopupManager::Instance || PopupManager::Instance->PopupActive()) return;
    networkErrorPopup = PopupManager::Ask("PanelPopupOk", "Offline",
                                          {.title = Localize("k_POP_NETWORK_HEADER"),
                                           .body = Localize("k_POP_NETWORK_INACTIVE"),
                                           .center = Localize("k_BUTTON_RETRY"),
                                           .blockBackKey = true},
                                          {this, &GameManager::OnPopupButtonPressed});
}

void GameManager::OnPopupButtonPressed(const std::string&, PopupButtonClick, PopUpBase* popup) {
    if (Online()) return PopupManager::Instance->DeactivatePopup(popup);
    if (IsCallPending("connecting")) return;
    QVInternet::Watch();
    SetNetworkPopupText("k_POP_NETWORK_CONNECT");
    CallLater("connecting", 1, [this] { SetNetworkPopupText("k_POP_NETWORK_INACTIVE"); });
}

void GameManager::SetNetworkPopupText(const char* key) {
    if (auto* popup = dynamic_cast<PanelPopupOk*>(networkErrorPopup.Get())) popup->AnimateBodyText(Localize(key));
}

// Restarts the game inside the process: between two frames everything is destroyed, and the first scene is loaded
// again.
void GameManager::RelaunchGame() {
    SaveEverything();
    engine::Loop::AfterFrame([] {
        engine::Reset();
        Scenes::Load("_Start");
        Scenes::Load("_Intro");
    });
}

// Begins the start of the game again, for example after an error. Does nothing if the start is complete.
void GameManager::Restart() {
    if (!UIManagerEvents::InitializationComplete) RelaunchGame();
}

// Called with `pause` when the player leaves, and without it when the player returns. If the player left the menu for
// some minutes, the game asks the service for changes. The machine's clock measures the absence, because the game's own
// clock stops while the machine sleeps.
void GameManager::CheckBalancingFileUpdate(bool pause) {
    if (m_CheckBalancingTimeIntervalInMins <= 0 || m_state != eGameState::MENU ||
        !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1))
        return;
    if (pause) {
        m_SleepTimeInMenu = DateTime::Now().UnixSeconds();
        return;
    }
    const std::int64_t since = std::exchange(m_SleepTimeInMenu, 0);
    if (since <= 0) return;
    const double away = double(DateTime::Now().UnixSeconds() - since);
    if (m_CheckRunningLeagueTimeIntervalInMins > 0 && away > m_CheckRunningLeagueTimeIntervalInMins * 60.0)
        QV_AsyncLeagues::Instance->Refresh(QV_LeagueStatus::UpComing);
    if (away > m_CheckBalancingTimeIntervalInMins * 60.0)
        GameVariableAPI::IsAnyRequiredFileChangeOnServer({this, &GameManager::OnBalancingFilesChecked});
}

// The machine has slept, which counts as an absence. If the game was in the background before, the absence is measured
// already.
void GameManager::OnWake() {
    if (m_SleepTimeInMenu > 0 || m_seenAt == 0) return;
    m_SleepTimeInMenu = m_seenAt;
    CheckBalancingFileUpdate(false);
    m_SleepTimeInMenu = 0;  // outside the menu, the call above doesn't reset the time
}

// If the answer comes during a fight, it is ignored until the player's next absence.
void GameManager::OnBalancingFilesChecked(bool changed) {
    if (!changed || m_state != eGameState::MENU) return;
    auto begin = [this] {
        PanelMenuHomeEvents::sessionRelaunch = true;
        RelaunchGame();
    };
    if (GameVariables::Instance().ShowGameBalancingFilePopup != 1) return begin();
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_BALANCING_FILE_DOWNLOAD_TITLE"),
                       .body = Localize("k_BALANCING_FILE_DOWNLOAD_MSG"),
                       .center = Localize("k_RELOAD_TEXT"),
                       .blockBackKey = true},
                      {this, [begin](const std::string&, PopupButtonClick, PopUpBase*) { begin(); }});
}
