#include "hub/GameManager.h"

#include "config/GameVariables.h"
#include "config/PluginsManager.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "hub/ForceUpdateManager.h"
#include "hub/LaterSubsystems.h"
#include "hub/ShortcutManager.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/SpecialCurrencyManager.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataManager.h"
#include "progression/PlayerProfileData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/settings/GameSettingsData.h"

Ref<GameManager> GameManager::Instance;

GameManager::GameManager() = default;
GameManager::~GameManager() {
    if (switches_ == this) switches_ = nullptr, PlayerProfileData::Mine = nullptr;
}

void GameManager::Created() {
    if (Instance) {
        Destroy(&Object());
        return;
    }
    Instance = this;
    switches_ = this;
    Object().KeepAcrossScenes();
    m_state = eGameState::NULL_;
    IsLocalProfile = false;
    InitBasicManagers();
    OnGoTo.Add(this, &GameManager::AttemptChangeState);
    OnBeginAnew.Add(this, &GameManager::RelaunchGame);
    Window::OnWake.Add(this, &GameManager::OnWake);
    EconomyEvents::OnProgress.Add(this, &GameManager::UpdateProgression);
    EconomyEvents::OnFreeCaseRuns.Add(this, &GameManager::RemindOfFreeCase);
    EconomyEvents::OnSeasonPassEnds.Add(this,
                                        [this](std::int64_t time) { m_playerProfileData->SetSeasonPassEndTime(time); });
    PlayerSaveData::OnAdoptedEvent.Add(this, [this] {
        CountStart();
        // The save doesn't say which special currencies are valid now. Before the start of the game is complete, the
        // start itself checks them.
        if (!UIManagerEvents::InitializationComplete) return;
        m_playerData->m_SpecialCurrencyMgr->CheckAndUpdateCurrency();
        m_playerData->m_SpecialCurrencyMgr->CheckAndUpdateCurrency2();
    });
    PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent.Add(
        this, [this](auto&&...) { AttemptSetStarterPackPushNotification(); });
}

// Each manager may use those that are created before it.
void GameManager::InitBasicManagers() {
    PluginsManager::Initialize();
    m_intitalLoadingTime = float(Time::Wall());
    m_gameVariables = Make<GameVariables>(GameVariables::Shipped());
    m_gameVariables->Run();
    m_wareHouse = Make<Warehouse>();
    m_playerData = Make<PlayerData>();
    m_playerProfileData = Make<PlayerProfileData>();
    PlayerProfileData::Mine = m_playerProfileData.Get();
    m_StoreDataManager = Make<StoreDataManager>();
    m_gameSettingsData = Make<GameSettingsData>();
    m_storyModeMgr = Make<StoryModeManager>();
    m_QuestManager = Make<QuestSystemManager>();
    m_saveData = Make<PlayerSaveData>();
    m_forceUpdateMgr = Make<ForceUpdateManager>();
    m_progressionData = Make<PlayerProgressionData>();
    m_eventManager = Make<EventManager>();
    m_shortcutManager = Make<ShortcutManager>();
    m_lpnManager = Make<LocalPushNotificationManager>();
    m_rateUsManager = Make<RateUsManager>();
    m_waitingForProfileSelectionPopup = true;
    m_allianceWallet = Make<AllianceWallet>();
    // Created before the AllianceManager, to hear of a new member before that forgets the invitation.
    m_allianceNews = Make<AllianceNews>();
    m_allianceManager = Make<AllianceManager>();
    m_allianceWarManager = Make<AllianceWarManager>();
    m_achivementManager = Make<AchivementManager>();
    m_allianceBoostManager = Make<AllianceBoostManager>();
}
