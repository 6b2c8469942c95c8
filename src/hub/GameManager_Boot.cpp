#include "config/ClanRulesData.h"
#include "config/GameSwitches.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "config/QVCountryUtil.h"
#include "config/TieredCountry.h"
#include "config/news/NewsFeedManager.h"
#include "config/services/QVInternet.h"
#include "core/GameVersion.h"
#include "engine/base/Log.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "hub/ClosedReminders.h"
#include "hub/ForceUpdateManager.h"
#include "hub/GameManager.h"
#include "hub/LaterSubsystems.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/util/CSVFileReader.h"
#include "platform/util/QVImageUtil.h"
#include "player/PlayerData.h"
#include "player/items/PlayerWallet.h"
#include "player/items/ShardCompletionManager.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/Warehouse.h"
#include "player/pricing/PricingPlugin.h"
#include "player/store/StoreDataManager.h"
#include "progression/MapEvents.h"
#include "progression/PlayerProgressionData.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeManager.h"
#include "save/PlayerSaveData.h"
#include "shop/adverts/AdMediationManager.h"
#include "ui/events/TutorialEvents.h"
#include "ui/events/UIManagerEvents.h"
#include "ui/panels/PanelSplash.h"
#include "ui/settings/GameSettingsData.h"

using MenuPage = UIManagerEvents::MenuState;

void GameManager::Start() {
    AttemptChangeState(eGameState::INTRO);
    QV_AsyncMultiplayer::OnCurrentTimeSuccessEvent.Add(this, &GameManager::OnCurrentTimeSuccessEvent);
    MapEvents::OnFightSettled.Add(this, [this](const MapEvents::FightResult& fight) {
        // Fights that the player gave up, or that the game has played alone, don't count towards the question about a
        // rating.
        m_rateUsManager->CountFight(fight.won, fight.quit || fight.byItself);
    });
    // Doesn't ask for a rating directly after a fight.
    UIManagerEvents::OnScreenChangeEvent.Add(this, [this](MenuPage from, MenuPage to) {
        if (to == MenuPage::STORY && from > MenuPage::INTRO && from != MenuPage::RESULTS) AskForRating();
    });
    MapEvents::OnSeasonTold.Add(this, &GameManager::AskForRating);
    EventManager::Instance->answeredAt = -1;
    GameVariableAPI::Initialize(Localization::CurrentLanguage(), false, {this, &GameManager::OnBalancingReady}, false);
}

void GameManager::AskForRating() {
    if (TutorialEvents::Tutorial() == eTutorial::NONE) m_rateUsManager->ShowPopup();
}

void GameManager::OnBalancingReady() {
    static_cast<GameSwitches&>(*this) = GameSwitches();  // sets the switches again, now that the variables are loaded
    OnVariablesReady();
    if (ProjectManager::IsServiceShared()) QVInternet::Watch();  // the owner of a shared service may end it at any time
    StartRoutine("EveryTimeExecution", EveryTimeExecution());
}

Routine GameManager::WaitForNetwork() {
    while (!Online()) co_await RealSeconds(0.05);
}

Routine GameManager::EveryTimeExecution() {
    m_checkInternetWhileStart = true;
    Log::Info("Machine", "{}; {}", DeviceInfoManager::GetDeviceOSVersion(), DeviceInfoManager::GetDeviceModel());
    co_await WaitForNetwork();
    m_forceUpdateMgr->InitForceUpdate();
    for (double latest = Time::Unscaled() + 5; !m_forceUpdateMgr->m_GameUpdateCheckCompleted; co_await NextFrame())
        // Decides without the popup's pictures, because they may never arrive.
        if (Time::Unscaled() > latest) m_forceUpdateMgr->Decide(false);
    PricingPlugin::Instance().RefreshPricingItems(5);
    const double since = Time::Unscaled(), patience = GameSwitches::Now().m_SecondsForRequiredFiles;
    while (!GameVariableAPI::IsAllRequiredFilesDownload() && GameVariableAPI::FetchesRequiredFiles() &&
           Time::Unscaled() < since + patience)  // files that come later are used at the next start
        co_await NextFrame();
    Log::Info("GameManager", "waited {:.1f} of {} s for the makers' files; {}", Time::Unscaled() - since, patience,
              GameVariableAPI::IsAllRequiredFilesDownload() ? "all are there" : "some are missing");

    PanelSplash::Progress = 0.25f;
    NewsFeedManager::Initialize();
    RefreshOnlineLocalizationData();
    m_gameVariables->Load();
    const GameVariables& values = *m_gameVariables;
    QVImageUtil::FetchAhead({values.m_PvPSingleModeBGName, values.m_PvPRivalModeBGName,
                             values.m_PvP_1v1_Config.ModeBgImageNameOrURL,
                             values.m_PvP_Rivals_Config.ModeBgImageNameOrURL});
    ClanRulesData::Instance() = ClanRulesData::Load();
    m_gameVariables->m_GameVOData.SortGachaVOData();
    m_wareHouse->Initialiaze();
    co_await NextFrame();
    TimedGachaManager::Initialize();
    while (PricingPlugin::Instance().IsRefreshing()) co_await NextFrame();
    m_StoreDataManager->Initialize();
    m_playerData->m_wallet->Initialize();
    m_achivementManager->Initialize();
    m_playerData->InitialiazeTeamSystem();
    m_playerData->m_shardCompletionManager->Initialize();
    co_await NextFrame();
    m_saveData->Load();
    PanelSplash::Progress = 0.5f;
    co_await NextFrame();
    LoadStories();
    m_playerData->Initialiaze();
    m_QuestManager->Initialize();
    m_achivementManager->InitializeAchievementsHandlers();
    co_await NextFrame();
    UIManagerEvents::OnContentReadyEvent();
    co_await WaitForNetwork();
    EnterInitialization();
}

void GameManager::RefreshOnlineLocalizationData() {
    std::vector<std::string> sent;
    for (const char* name : {"LocalizationData/LocalizationCSV.csv", "LocalizationData/LocalizationLiteCSV.csv"})
        if (Result<std::string> csv = CSVFileReader::ReadCSVfile(GameVariableAPI::GetFilePath(name)))
            sent.push_back(*std::move(csv));
    Localization::Reload();  // after a restart within the program, the texts may be outdated
    for (const std::string& texts : sent)
        if (!Localization::Merge(texts)) return Log::Error("GameManager", "the service's texts are no table");
}

void GameManager::LoadStories() {
    if (!m_storyModeMgr->m_defaultStory || m_storyModeMgr->m_defaultStory->Count() == 0) {
        m_storyModeMgr->Instantiate_DefaultStory();
        m_progressionData->InitializeStoryMode();
        m_storyModeMgr->Instantiate_ExtendedStory();
        m_progressionData->InitializeStoryMode_Ext();
    }
    m_storyModeMgr->CheckForNewExtStories();
}

// Counts the starts in the save, and notices that the game was updated.
void GameManager::CountStart() {
    if (m_playerData->m_buildVersion != GameVersion) {
        m_updateVersionLaunch |= !m_playerData->m_buildVersion.empty();
        m_playerData->m_prevBuildVersion = std::exchange(m_playerData->m_buildVersion, GameVersion);
        m_rateUsManager->DeletePrefs();
    }
    ++m_playerData->m_sessionCount;
}

void GameManager::EnterInitialization() {
    AttemptChangeState(eGameState::INITIALIZATION);
    m_checkInternetWhileStart = false;
    CountStart();
    TieredCountry tiers;
    tiers.Load();
    m_playerData->m_countryTier = tiers.GetContryTier(QVCountryUtil::GetCountryCode());
    m_gameSettingsData->Load();
    m_rateUsManager->Load();
    m_promotionEvent = Make<PromotionEvent>();
    m_promotionEvent->LoadAndInit();
    m_rateUsManager->UpdateBackendVars();
    AdMediationManager::InitializeAdMediation(-1);
    m_bootDone = true;
    ClosedReminders::Forget();
    if (std::exchange(m_completionWaiting, false)) OnInitializationCompleted();
}
