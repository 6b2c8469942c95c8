#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/services/QVInternet.h"
#include "engine/base/Dates.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scenes.h"
#include "hub/GameManager.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncLeagues.h"
#include "platform/internet/Online.h"
#include "player/TutorialProgressionData.h"
#include "save/PlayerSaveData.h"
#include "ui/PanelPopupOk.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"

// While the game starts, a missing network is said at once, and the start goes on by itself when it is back.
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
    QVInternet::Watch();  // looks at once
    SetNetworkPopupText("k_POP_NETWORK_CONNECT");
    CallLater("connecting", 1, [this] { SetNetworkPopupText("k_POP_NETWORK_INACTIVE"); });
}

void GameManager::SetNetworkPopupText(const char* key) {
    if (auto* popup = dynamic_cast<PanelPopupOk*>(networkErrorPopup.Get())) popup->AnimateBodyText(Localize(key));
}

// Starts over inside the process: everything is taken down between two frames and the first scene loaded anew. The
// save is written before, so that nothing is lost. The player stays signed in, and nothing asks him to wait: the next
// picture is that of the start.
void GameManager::RelaunchGame() {
    SaveEverything();
    engine::Loop::AfterFrame([] {
        engine::Reset();
        Scenes::Load("_Start");
        Scenes::Load("_Intro");
    });
}

// Only the start may be begun anew by an error; later the game goes on with what it has.
void GameManager::Restart() {
    if (!UIManagerEvents::InitializationComplete) RelaunchGame();
}

// A player who comes back to the menu after a while plays with what the makers have changed meanwhile. The machine's
// clock says how long that was: the game's own stands still while the machine sleeps, until the service has answered.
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

// With the window open, or in the background: the pause's own time counts then.
void GameManager::OnWake() {
    if (m_SleepTimeInMenu > 0 || m_seenAt == 0) return;
    m_SleepTimeInMenu = m_seenAt;
    CheckBalancingFileUpdate(false);
    m_SleepTimeInMenu = 0;  // also when he was in a fight: else the next sleep would pass for the same one
}

// The answer may come when he fights already: then it waits for the next time that he is away.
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
