#include "alliance/AllianceManager.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/Localization.h"
#include "config/inbox/Inbox.h"
#include "core/GameClock.h"
#include "engine/base/Dates.h"
#include "engine/render/Window.h"
#include "engine/resources/Settings.h"
#include "hub/GameManager.h"
#include "hub/LocalPushNotificationManager.h"
#include "hub/RateUsManager.h"
#include "hub/ShortcutManager.h"
#include "online/service/QV_AsyncChat.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/InboxMessage.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerSaveData.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/settings/GameSettingsData.h"

void GameManager::Update() {
    WatchNetwork();
    m_seenAt = DateTime::Now().UnixSeconds();
    m_lpnManager->Update();
    m_shortcutManager->Update();
    if (IsLocalProfile || !m_isTimerUpdate) return;
    if (m_state == eGameState::MENU) m_playerProfileData->Update();
    // During a fight nobody sees the state of a war, and requests about it could cost the fight a frame.
    if (AllowAlliance && m_state == eGameState::MENU) m_allianceWarManager->Update(GameClock::Seconds());
    if (m_state == eGameState::MENU || m_state == eGameState::GAME) m_allianceManager->Update(GameClock::Seconds());
}

void GameManager::LateUpdate() {
    m_eventManager->LateUpdate();
    m_saveData->LateUpdate();
}

void GameManager::SaveEverything() {
    if (!m_bootDone) return;
    m_playerData->m_PlayerModeEnergy->UpdateEnergyLevel();
    m_saveData->Save(SaveTo::Disk);
    m_saveData->Flush();
    m_gameSettingsData->Save();
    m_rateUsManager->Save();
    Settings::Save();
    SetPushNotifications();
}

void GameManager::Paused(bool paused) {
    CheckBalancingFileUpdate(paused);
    if (paused) SaveEverything();
}
// Called when the game's window gets or loses the focus.
void GameManager::Focused(bool focused) {
    CheckBalancingFileUpdate(!focused);
    if (focused || !m_bootDone) return;
    m_playerData->m_PlayerModeEnergy->UpdateEnergyLevel();
    SetPushNotifications();
}
void GameManager::Quitting() {
    if (QV_AsyncChat::Instance) QV_AsyncChat::Instance->DisconnectChatServer();
    SaveEverything();
    if (std::string trouble = m_saveData->Trouble(); !trouble.empty()) {
        Window::Tell(Localize("k_SAVE_FAILED_AT_END", trouble));
        SaveEverything();
    }
    if (m_bootDone) m_lpnManager->LeaveToDesktop();  // if the start wasn't finished, the reminders from before it stay
}

// The service has sent its time. The first time, this also fetches the inbox.
void GameManager::OnCurrentTimeSuccessEvent() {
    m_isTimerUpdate = true;
    if (std::exchange(Inbox::Instance().isAsked, true)) return;
    auto arrived = [](const Inbox::Rewards&, bool) {
        // The end of the game's start also removes messages whose rewards the player has had, but the inbox may arrive
        // after it.
        if (UIManagerEvents::InitializationComplete) InboxMessage::ForgetClaimed();
    };
    Inbox::RefreshServerInboxData(arrived, Localization::CurrentLanguage());
}
