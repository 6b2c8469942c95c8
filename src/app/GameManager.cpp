#include "app/GameManager.h"

#include "app/GameSettingsData.h"
#include "app/LaterSubsystems.h"
#include "app/ShortcutManager.h"
#include "config/ClanRulesData.h"
#include "config/GameVariables.h"
#include "economy/EconomyEvents.h"
#include "economy/TimedGachaManager.h"
#include "economy/Warehouse.h"
#include "economy/store/StoreDataManager.h"
#include "engine/scene/Time.h"
#include "integrations/ForceUpdateManager.h"
#include "plugins/manager/PluginsManager.h"
#include "progression/StoryModeManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProfileData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"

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
    EconomyEvents::OnProgress.Add(this, &GameManager::UpdateProgression);
    EconomyEvents::OnFreeCaseRuns.Add(this, &GameManager::RemindOfFreeCase);
    EconomyEvents::OnSeasonPassEnds.Add(this,
                                        [this](std::int64_t time) { m_playerProfileData->SetSeasonPassEndTime(time); });
}

// Each manager may look at those made before it; none loads anything yet.
void GameManager::InitBasicManagers() {
    PluginsManager::Initialize();
    m_intitalLoadingTime = float(Time::Wall());
    m_gameVariables = std::make_unique<GameVariables>();
    m_gameVariables->Run();
    m_wareHouse = std::make_unique<Warehouse>();
    m_playerData = std::make_unique<PlayerData>();
    m_playerProfileData = std::make_unique<PlayerProfileData>();
    PlayerProfileData::Mine = m_playerProfileData.get();
    m_StoreDataManager = std::make_unique<StoreDataManager>();
    m_gameSettingsData = std::make_unique<GameSettingsData>();
    m_storyModeMgr = std::make_unique<StoryModeManager>();
    m_QuestManager = std::make_unique<QuestSystemManager>();
    m_saveData = std::make_unique<PlayerSaveData>();
    m_forceUpdateMgr = std::make_unique<ForceUpdateManager>();
    m_progressionData = std::make_unique<PlayerProgressionData>();
    m_eventManager = std::make_unique<EventManager>();
    m_shortcutManager = std::make_unique<ShortcutManager>();
    m_lpnManager = std::make_unique<LocalPushNotificationManager>();
    m_rateUsManager = std::make_unique<RateUsManager>();
    m_waitingForProfileSelectionPopup = true;
    m_allianceManager = std::make_unique<AllianceManager>();
    m_allianceWarManager = std::make_unique<AllianceWarManager>();
    m_achivementManager = std::make_unique<AchivementManager>();
    m_allianceBoostManager = std::make_unique<AllianceBoostManager>();
}
