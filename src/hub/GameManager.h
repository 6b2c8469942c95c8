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
class AllianceWarManager;
class EventData;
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

// The one long-lived hub of the running game. It makes the managers of every subsystem, which are found by their own
// Instance, leads the program from state to state, and reads the remote switches. This header includes no manager.
class GameManager : public Component, public GameSwitches, public LaunchEvents {
public:
    GameManager();
    ~GameManager() override;

    static Ref<GameManager> Instance;  // tests may set it
    void BecomeAccount();              // the player has made one for the game that he plays, and goes on with it

    // --- the story
    void UpdateProgression(eItemCategory item, int subType, float count);
    void RemindOfFreeCase(GachaType type, std::int64_t seconds);

    // --- start, network and launch
    bool m_checkInternetWhileStart = false;
    float m_intitalLoadingTime = 0;
    bool m_isTimerUpdate = false;            // the server's time has arrived at least once
    static inline Event<> OnSourcesUpdated;  // the sums of gold and cash begin
    bool m_waitingForProfileSelectionPopup = false;
    std::string DeviceToken;  // of a platform's push service; the desktop has none

    // --- plain values shared by many screens
    bool m_updateVersionLaunch = false;  // the first run of a newer version

    // --- state and boot
    void AttemptChangeState(eGameState newState);
    void InitializationComplete();     // of a player without an account
    void OnInitializationCompleted();  // the services have nothing more to say
    bool CanJoinChatServer() const;
    void CheckForNewEvents(bool bStartedOnly);
    void Restart();
    void RelaunchGame();
    static void RefreshOnlineLocalizationData();  // texts that the service has changed since this version
    void SetPushNotifications();                  // reminders, asked for whenever the player leaves
    void AttemptSetStarterPackPushNotification();

    void Created() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    void Quitting() override;

private:
    // Owned in this order; the names are those that the managers' own code uses.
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
    Ptr<AllianceManager> m_allianceManager;
    Ptr<AllianceWarManager> m_allianceWarManager;
    Ptr<AchivementManager> m_achivementManager;
    Ptr<AllianceBoostManager> m_allianceBoostManager;
    Ptr<PromotionEvent> m_promotionEvent;

    void InitBasicManagers();

    // the boot: GameManager_Boot.cpp
    void CountStart();
    void AskForRating();
    void OnBalancingReady();
    Routine EveryTimeExecution();
    Routine WaitForNetwork();
    void LoadStories();
    void EnterInitialization();
    void OnCurrentTimeSuccessEvent();

    // after the login: GameManager_Completion.cpp
    void SetDates();
    void BeginOnlineSession();
    void SettleUnfinishedFights();
    void CheckAndUpdateCurrencySource();

    // network and starting over: GameManager_Network.cpp
    void WatchNetwork();
    void CheckBalancingFileUpdate(bool pause);
    void OnWake();
    void OnBalancingFilesChecked(bool changed);
    void SaveEverything();
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void SetNetworkPopupText(const char* key);

    std::int64_t m_SleepTimeInMenu = 0;  // when the program went to the background, by the machine's clock
    std::int64_t m_seenAt = 0;           // the last frame, by the same: the machine may sleep after it
    bool m_bootDone = false;             // the state may become INITIALIZATION
    bool m_completionWaiting = false;    // the services were faster than the boot
    Ref<PopUpBase> networkErrorPopup;    // the start's offline popup while it is open
};
