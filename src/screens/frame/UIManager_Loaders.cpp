#include "alliance/AllianceManager.h"
#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/QVCountryUtil.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UITouch.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "hub/LocalRewardPush.h"
#include "hub/ShortcutManager.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "player/store/StoreDataManager.h"
#include "progression/tutorial/LessonOrder.h"
#include "screens/fight/PanelGameCheat.h"
#include "screens/frame/UIManager.h"
#include "shop/IAPManager.h"
#include "shop/SandboxStore.h"
#include "ui/panels/PanelSplash.h"

Routine UIManager::DelayedLoadIntro() {
    co_await NextFrame();
    LoadMissing({{&UIManager::_pnlLoading, "PanelLoading"},
                 {&UIManager::_pnlConnect, "PanelConnect"},
                 {&UIManager::_pnlBlocker, "PanelBlocker"},
                 {&UIManager::_pnlNotificationText, "PanelNotificationText"}});
    SetSceneState(UIState::INTRO);
}

Routine UIManager::DelayedLoadInitialization() {
    co_await NextFrame();
    SetSceneState(UIState::INITIALIZATION);
    LoadMissing(
        {{&UIManager::_pnlConnect, "PanelConnect"}, {&UIManager::_pnlNotificationText, "PanelNotificationText"}});
    const bool isAsked = !Settings::GetInt("EulaAccepted");
    co_await WaitForTerms();
    co_await WaitForServices();
    PanelSplash::Progress = 0.75f;
    PlayerData::Instance->CalculateTopCharactersAverage();
    HideLogo();
    co_await NextFrame();
    bool fightFirst = DecideFirstFight();
    co_await NextFrame();
    // The title screen waits for no press if the player has just accepted the terms, or if a fight comes first.
    IntroComplete |= fightFirst || isAsked;
    GameManager::Instance->AttemptChangeState(fightFirst ? eGameState::GAME : eGameState::MENU);
}

Routine UIManager::WaitForTerms() {
    if (Settings::GetInt("EulaAccepted")) co_return;
    LoadMissing({{&UIManager::_pnlMenuEula, "Menu/PanelMenuEula"}});
    if (!_pnlMenuEula) co_return;
    HideLoading();
    Show(_pnlMenuEula, true);
    while (!Settings::GetInt("EulaAccepted")) co_await NextFrame();
    ShowLoading();
}

// Waits for the choice of a profile, for the work that follows the sign-in and, unless the player plays without a
// service, for the service's time.
Routine UIManager::WaitForServices() {
    while (!GameManager::Instance->m_isTimerUpdate && !GameManager::IsLocalProfile) co_await NextFrame();
    while (GameManager::Instance->m_waitingForProfileSelectionPopup) co_await NextFrame();
    while (!InitializationComplete) co_await NextFrame();
}

bool UIManager::DecideFirstFight() {
    GameManager& hub = *GameManager::Instance;
    bool fightFirst = GetGameplayTutorialActive();
    LessonOrder::MarkLearnt();
    if (hub.m_updateVersionLaunch) GetMenuTutorialActive_RESET_ONLY();
    if (PlayerData::Instance) PlayerData::Instance->m_PlayerTeamSystem->CheckForSavedActiveConfigExpiry();
    ResetTheme(false);
    return fightFirst;
}

Routine UIManager::LoadMenuPanels() {
    if (!IntroComplete) LoadMissing({ScreenOf(MenuState::INTRO_TOUCH)});
    LoadMissing({{&UIManager::_pnlMenuBackground, "Menu/PanelMenuBackground"},
                 {&UIManager::_pnlMenuPlayer, "Menu/PanelMenuPlayer"},
                 {&UIManager::_pnlMenuNavigation, "Menu/PanelMenuNavigation"},
                 {&UIManager::_pnlMenuSubNavigation, "Menu/PanelMenuSubNavigation"}});
    co_await NextFrame();
    LoadMissing({ScreenOf(MenuState::HOME)});
    co_await NextFrame();
    LoadMissing({{&UIManager::_pnlMenuLocked, "Menu/PanelMenuLocked"},
                 {&UIManager::_pnlMenuNarration, "Menu/PanelMenuNarration"},
                 {&UIManager::_pnlLoading, "PanelLoading"},
                 {&UIManager::_pnlConnect, "PanelConnect"},
                 {&UIManager::_pnlBlocker, "PanelBlocker"},
                 {&UIManager::_pnlTooltip, "PanelTooltip"},
                 {&UIManager::_pnlTutorial, "PanelTutorial"},
                 {&UIManager::_pnlTutorialProgress, "PanelTutorialProgress"},
                 {&UIManager::_pnlNotification, "PanelNotification"},
                 {&UIManager::_pnlNotificationText, "PanelNotificationText"}});
}

Routine UIManager::DelayedLoadMenu() {
    PanelSplash::Progress = 0.9f;
    engine::UITouch::SetMultiple(false);
    bool returning = IntroComplete;
    co_await LoadMenuPanels();
    DecideAlliance();
    ShortcutManager& shortcut = *ShortcutManager::Instance;
    bool fromShortcut = shortcut.CheckForNavigation();
    LessonOrder::GiveFirstRobots();
    LocalRewardPush::CheckForRewardAvailability();
    SetSceneState(UIState::MENU);
    SandboxStore::Connect();
    IAPManager::Instance().Init(*StoreDataManager::Instance);
    if (_pnlMenuPlayer) OnMenuLoadedEvent(_pnlMenuPlayer->Object());
    if (PanelGameCheat::IsAllowed()) LoadMissing({{&UIManager::_pnlMenuAICheat, "Menu/PanelMenuAICheat"}});
    PanelSplash::Progress = 1;
    co_await NextFrame();
    if (fromShortcut) IntroComplete = true;
    else if (!returning) co_await ShowIntro();
    if (FirstScreen() != MenuState::HOME) LoadMissing({ScreenOf(FirstScreen())});
    OnMenuUITransition(FirstScreen());
    OnMenuShownEvent();
    if (_stateBeforeFight == MenuState::SETTINGS) OnMenuUITransition(MenuState::SETTINGS);
    // Opens the screen that the player has asked for when starting the game. If it can't open, the home screen stays.
    if (fromShortcut) ShortcutManager::OnNavigate(shortcut.Target());
    AttemptShowProgress(fromShortcut && _stateMenu != FirstScreen());
    HideLoading();
    RefreshTheme();
    if (!GameManager::IsLocalProfile && !std::exchange(bGameCurrenciesSynced, true))
        PlayerData::Instance->m_wallet->UpdateGameCurrenciesToServerWallet();
    StartRoutine("DelayedUpdateDropDown", DelayedUpdateDropDown());
    StartRoutine("DelayedUpdateEnergy", DelayedUpdateEnergy());
    StartRoutine("DelayedUpdateQuests", DelayedUpdateQuests());
    StartRoutine("DelayedUpdateInventory", DelayedUpdateInventory());
    if (GameSwitches::Now().m_tickerEnabled) StartRoutine("DelayedShowAnnouncement", DelayedShowAnnouncement());
}

// Shows the title screen, which waits for a press.
Routine UIManager::ShowIntro() {
    if (!_pnlMenuIntro) IntroComplete = true;
    OnMenuUITransition(MenuState::INTRO_TOUCH);
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::INTRO);
    HideLoading();
    while (!IntroComplete) co_await NextFrame();
    ResetTheme(true);
    OnMenuUITransition(MenuState::INTRO);
    co_await Seconds(0.25);
}

// The mode's screen from which the player went into the last fight. The home screen if there is none, or if that screen
// needs the service and the player isn't signed in.
UIManager::MenuState UIManager::FirstScreen() const {
    const MenuScreen& screen = ScreenOf(_stateBeforeFight);
    bool isThere = screen.progress && (!screen.online || QV_SignedIn::IsInitialized());
    return isThere ? _stateBeforeFight : MenuState::HOME;
}

// Whether the player may use alliances. Only some countries have them, but a player who has used them keeps them
// elsewhere.
static bool MayUseAlliances() {
    const ALLIANCE_DATA& rules = GameVariables::Instance().m_allianceData;
    if (GameSwitches::Now().m_blockAllianceMode) return false;
    if (rules.AllowInAllCountries || AllianceManager::HasViewedAlliance()) return true;
    std::string& country = PlayerData::Instance->m_countryCode;
    if (country.empty() && Online()) country = QVCountryUtil::GetCountryCode();
    return Online() && !country.empty() && rules.AllowedCountries.find(country) != std::string::npos;
}

void UIManager::DecideAlliance() {
    if (!std::exchange(countryInitialized, true)) GameManager::Instance->AllowAlliance = MayUseAlliances();
    if (!GameSwitches::Now().AllowAlliance)
        LoadMissing({{&UIManager::_pnlMenuAlliance, "Menu/PanelMenuAllianceLocked"}});
}

Routine UIManager::DelayedLoadHUD() {
    engine::UITouch::SetMultiple(true);
    LoadMissing({{&UIManager::_pnlGameNotification, "Game/PanelGameNotification"},
                 {&UIManager::_pnlGamePlayer, "Game/PanelGamePlayer"},
                 {&UIManager::_pnlGamePause, "Game/PanelGamePauseNew"},
                 ScreenOf(MenuState::RESULTS),
                 {&UIManager::_pnlGameRoundEnd, "Game/PanelGameRoundEnd"},
                 {&UIManager::_pnlGameRoundText, "Game/PanelGameRoundText"}});
    if (PanelGameCheat::IsAllowed()) LoadMissing({{&UIManager::_pnlGameCheat, "Game/PanelGameCheat"}});
    if (const char* controls = Fight::Current().rules.Controls())
        LoadMissing({{&UIManager::_pnlGameControls, controls}});
    else
        LoadMissing({{&UIManager::_pnlGameControls, "Game/PanelGameControls"},
                     {&UIManager::_pnlGameJoystickController, "Game/TapwellControlsCanvas"}});
    LoadMissing({{&UIManager::_pnlGameZeltQTE, "Game/PanelGameZeltQTE"},
                 {&UIManager::_pnlGameCamFade, "Game/PanelGameCameraFade"},
                 {&UIManager::_pnlGameCinematic, "Game/PanelGameCinematic"}});
    LoadMissing({{&UIManager::_pnlLoading, "PanelLoading"},
                 {&UIManager::_pnlConnect, "PanelConnect"},
                 {&UIManager::_pnlBlocker, "PanelBlocker"},
                 {&UIManager::_pnlNotification, "PanelNotification"},
                 {&UIManager::_pnlNotificationText, "PanelNotificationText"},
                 {&UIManager::_pnlTooltip, "PanelTooltip"},
                 {&UIManager::_pnlIngameTutorial, "PanelIngameTutorial"}});
    co_await NextFrame();
    SetSceneState(UIState::GAME);
    RefreshTheme();
    co_await NextFrame();
    while (!ZELTLevelManager::Instance()) co_await NextFrame();
    ZELTLevelManager::Instance()->AttemptStartGame();
    while (!ZELTLevelManager::Init()) co_await NextFrame();
    co_await Seconds(0.15);
}
