#pragma once
#include <cstdint>
#include <string>

#include "config/GameSwitches.h"
#include "core/LaunchEvents.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AchivementManager;
class AllianceBoostManager;
class AllianceManager;
class AllianceNews;
class AllianceWallet;
class AllianceWarManager;
class EventManager;
class ForceUpdateManager;
class GameSettingsData;
class GameVariables;
class LocalPushNotificationManager;
class PopUpBase;
class PlayerData;
class PlayerProfileData;
class PlayerProgressionData;
class PlayerSaveData;
class PromotionEvent;
class QuestSystemManager;
class RateUsManager;
class ShortcutManager;
class StoreDataManager;
class StoryModeManager;
class Warehouse;
enum class eItemCategory : int;
enum class GachaType : int;
enum class PopupButtonClick : int;

// The hub of the running game. It creates the managers of all subsystems, and leads the program from state to state.
class GameManager : public Component, public GameSwitches, public LaunchEvents {
public:
    GameManager();
    ~GameManager() override;

    static Ref<GameManager> Instance;
    void BecomeAccount();

    void UpdateProgression(eItemCategory item, int subType, float count);
    void RemindOfFreeCase(GachaType type, std::int64_t seconds);

    bool m_checkInternetWhileStart = false;
    float m_intitalLoadingTime = 0;
    bool m_isTimerUpdate = false;            // the server's time is known
    static inline Event<> OnSourcesUpdated;  // the totals of what the player earns and spends have started anew
    bool m_waitingForProfileSelectionPopup = false;
    std::string DeviceToken;  // for push notifications of a platform; a desktop has none

    bool m_updateVersionLaunch = false;  // the game was updated, and the player hasn't been told yet

    void AttemptChangeState(eGameState newState);
    void InitializationComplete();     // ends the start of a game without an account
    void OnInitializationCompleted();  // ends the start; call it when the player is signed in, or can play without that
    bool CanJoinChatServer() const;
    void CheckForNewEvents(bool bStartedOnly);
    void Restart();
    void RelaunchGame();
    static void RefreshOnlineLocalizationData();
    void SetPushNotifications();
    void AttemptSetStarterPackPushNotification();

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    void Quitting() override;

private:
    Ptr<ForceUpdateManager> m_forceUpdateMgr;
    Ptr<GameVariables> m_gameVariables;
    Ptr<Warehouse> m_wareHouse;
    Ptr<PlayerData> m_playerData;
    Ptr<PlayerProfileData> m_playerProfileData;
    Ptr<StoreDataManager> m_StoreDataManager;
    Ptr<GameSettingsData> m_gameSettingsData;
    Ptr<StoryModeManager> m_storyModeMgr;
    Ptr<QuestSystemManager> m_QuestManager;
    Ptr<PlayerSaveData> m_saveData;
    Ptr<PlayerProgressionData> m_progressionData;
    Ptr<EventManager> m_eventManager;
    Ptr<ShortcutManager> m_shortcutManager;
    Ptr<LocalPushNotificationManager> m_lpnManager;
    Ptr<RateUsManager> m_rateUsManager;
    Ptr<AllianceWallet> m_allianceWallet;
    Ptr<AllianceNews> m_allianceNews;
    Ptr<AllianceManager> m_allianceManager;
    Ptr<AllianceWarManager> m_allianceWarManager;
    Ptr<AchivementManager> m_achivementManager;
    Ptr<AllianceBoostManager> m_allianceBoostManager;
    Ptr<PromotionEvent> m_promotionEvent;

    void InitBasicManagers();

    void CountStart();
    void AskForRating();
    void OnBalancingReady();
    Routine EveryTimeExecution();
    Routine WaitForNetwork();
    void LoadStories();
    void EnterInitialization();
    void OnCurrentTimeSuccessEvent();

    void SetDates();
    void BeginOnlineSession();
    void SettleUnfinishedFights();
    void CheckAndUpdateCurrencySource();

    void WatchNetwork();
    void CheckBalancingFileUpdate(bool pause);
    void OnWake();
    void OnBalancingFilesChecked(bool changed);
    void SaveEverything();
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void SetNetworkPopupText(const char* key);

    // When the player left the game while it showed the menu, on the machine's clock; 0: not away.
    std::int64_t m_SleepTimeInMenu = 0;
    // Time of the last frame, on the machine's clock; after the machine's sleep it is far back.
    std::int64_t m_seenAt = 0;
    bool m_bootDone = false;           // the save and all content are loaded
    bool m_completionWaiting = false;  // the online services were ready before the save and all content were loaded
    Ref<PopUpBase> networkErrorPopup;  // shown while the start waits for a connection
};
