#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "core/VersusMode.h"
#include "engine/base/Color.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/PlayedFight.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/FreeRepair.h"
#include "progression/versus/VersusBout.h"
#include "screens/fight/JoystickController.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/menu/TabBar.h"
#include "screens/squad/PanelPopupRepair.h"
#include "ui/PanelBase.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTutorialEvents.h"
#include "ui/events/TutorialEvents.h"

void UIManager::OnMenuUITransition(MenuState state) {
    GoTo(state, [] {});
}

bool UIManager::MayOpen(MenuState state) {
    if (!ScreenOf(state).online || QV_SignedIn::IsInitialized()) return true;
    if (!GameManager::IsLocalProfile) {
        PanelNotificationTextEvents::AttemptShowText(Localize("k_UI_OFFLINE"), Color{0.95f, 0.25f, 0.23f, 1}, 3);
        return false;
    }
    eGameMode mode = state == MenuState::VERSUS ? eGameMode::PVP_EVENT : eGameMode::PVE_EVENT;
    if (state == MenuState::ALLIANCE || !XpLevels::IsModeOpen(mode) || !AsyncGameManager::Instance) return true;
    using Tab = PanelMenuNavigationEvents::NavigationState;
    Tab tab = state == MenuState::VERSUS ? Tab::VERSUS : Tab::EVENTS;
    return AsyncGameManager::Instance->IsLoginCreated(
        [tab] { PanelMenuNavigationEvents::OnAttemptNavigationEvent(tab); });
}

// Whether this is a screen where the player only looks something up, and then returns.
static bool IsDetour(UIManager::MenuState state) {
    using enum UIManager::MenuState;
    return state == SQUAD || state == STORE || state == SETTINGS || state == SOCIAL || state == OBJECTIVES;
}

void UIManager::GoTo(MenuState state, std::function<void()> arrived) {
    if (state == _stateMenu) return arrived();
    if (!MayOpen(state)) return;
    const MenuScreen& screen = ScreenOf(state);
    if (screen.panel && !(this->*screen.panel)) {
        LoadPanelDynamic(std::string("03_UI_Assets/Prefabs/") + screen.path, [=, this](PanelBase* panel) {
            this->*screen.panel = panel;
            if (panel) GoTo(state, arrived);
            else if (_state == UIState::MENU)
                PanelNotificationTextEvents::AttemptShowText(Localize("k_UI_SCREEN_NOT_THERE_YET"), 3);
        });
        return;
    }
    OnScreenChangeEvent(_stateMenu, state);
    if (_stateMenu <= MenuState::ITEMS) _stateMenuPrev = _stateMenu;
    KeepWayBack(state);
    if (!IsDetour(_stateMenu) || !IsDetour(state))
        MapPosition::Current().isAway = !screen.progress && state != MenuState::RESULTS;
    TransitionOffMenu(_stateMenu, state);
    TransitionOnMenu(_stateMenu, state);
    _stateMenu = state;
    PanelMenuNavigationEvents::OnScreenShownEvent();
    arrived();
}

void UIManager::KeepWayBack(MenuState next) {
    auto before = std::ranges::find(_wayBack, next);
    if (next <= MenuState::ITEMS) _wayBack.clear();
    else if (before != _wayBack.end()) _wayBack.erase(before, _wayBack.end());
    else if (IsDetour(_stateMenu) && (_stateMenu == MenuState::STORE || next == MenuState::STORE))
        _wayBack.push_back(_stateMenu);
}
UIManager::MenuState UIManager::StateMenuBack() {
    return Instance->_wayBack.empty() ? _stateMenuPrev : Instance->_wayBack.back();
}

void UIManager::ReturnTo(const MenuPlace& place) {
    OnMenuUITransitionEvent(place.screen);
    GoTo(place.screen, [=, this] { _stateMenuPrev = place.before, _wayBack = place.wayBack; });
}

void UIManager::ShowLoot(eLootState page) {
    GoTo(MenuState::LOOT, [page] { PanelMenuLootEvents::OnLootSubStateChangeEvent(page, true); });
}
void UIManager::ShowObjectives(eObjectivesState page) {
    GoTo(MenuState::OBJECTIVES, [page] { PanelMenuObjectivesEvents::OnObjectivesAttemptChangeStateEvent(page); });
}
void UIManager::ShowLootClaim(GachaType gacha) {
    GoTo(MenuState::LOOT, [this, gacha, from = Here()] {
        if (from.screen != MenuState::LOOT && TutorialEvents::Tutorial() != eTutorial::LOOT_1)
            PanelMenuLootEvents::OnLootBackOverrideEvent([=, this] { ReturnTo(from); });
        PanelMenuLootEvents::OnAttemptLootClaimEvent(gacha, true);
    });
}

void UIManager::ShowStoreTab(int section, eStoreDisplay display) {
    GoTo(MenuState::STORE, [=] { PanelMenuStoreEvents::OnStoreSubNavigationEvent(section, display, true); });
}
void UIManager::ShowStoreCategory(eItemCategory item, int subType1, bool popup) {
    GoTo(MenuState::STORE, [=] { PanelMenuStoreEvents::OnStoreCategoryNavigationEvent(item, subType1, true, popup); });
}
void UIManager::ShowStoreProduct(const std::string& productID, bool popup, bool isAsked, int packs) {
    GoTo(MenuState::STORE,
         [=] { PanelMenuStoreEvents::OnStoreProductNavigationEvent(productID, true, popup, isAsked, packs); });
}
void UIManager::ShowSocial(eSocialState page, const std::string& message) {
    GoTo(MenuState::SOCIAL, [=] {
        PanelMenuSocialEvents::OnSocialAttemptChangeStateEvent(page);
        PanelMenuSocialEvents::OnMessageWantedEvent(message);
    });
}
void UIManager::ShowAlliance(eAlliancePage page) {
    GoTo(MenuState::ALLIANCE, [page] { PanelMenuAllianceTabEvents::OnPageWantedEvent(page); });
}
void UIManager::ShowRivals() {
    GoTo(MenuState::VERSUS, [] { PanelMenuVersusEvents::OnVersusRivalsSelectEvent(); });
}
void UIManager::ShowItems(const Ptr<CharacterDetails>& robot, eItemsState state) {
    PopupManager::Open<PanelPopupRepair>().ShowPopup(robot, state);
}

// Opens the screen again after another save was loaded, because everything on it came from the old save.
void UIManager::ShowScreenAnew() {
    // Closes the choice of robots, unless the player is already on the way into a fight.
    if (!LoadActive() && !NarrationActive()) LeaveSquads(_stateMenu);
    const MenuScreen& screen = ScreenOf(_stateMenu);
    const Ref<PanelBase> panel = screen.panel ? this->*screen.panel : Ref<PanelBase>();
    if (!panel || !panel->IsShown() || _stateMenu == MenuState::INTRO_TOUCH) return;
    panel->Disable(true);
    panel->Enable(true);
}

void UIManager::TransitionOffMenu(MenuState prevState, MenuState newState) {
    const MenuScreen& screen = ScreenOf(prevState);
    for (const Ref<PanelBase>& front : {_pnlMenuSquadSelectTeam, _pnlMenuSquadSelect})
        if (front && front->Object().IsActive()) return Hide(front);  // also hides a screen that is just opening
    if (screen.panel) Hide(this->*screen.panel, prevState == MenuState::INTRO_TOUCH && newState == MenuState::NULL_);
}

void UIManager::TransitionOnMenu(MenuState prevState, MenuState newState) {
    bool first = prevState == MenuState::NULL_ || prevState == MenuState::INTRO || prevState == MenuState::RESULTS;
    const MenuScreen& screen = ScreenOf(newState);
    if (newState == MenuState::RESULTS) Hide(_pnlMenuPlayer);
    if (first && screen.back) {
        Show(_pnlMenuBackground);
        Show(_pnlMenuPlayer);
    }
    if (newState == _stateSquadTeam) return Show(_pnlMenuSquadSelectTeam);
    if (newState == _stateSquadSelect) return Show(_pnlMenuSquadSelect);
    if (!IsDetour(newState)) _stateSquadSelect = _stateSquadTeam = MenuState::NULL_;
    if (screen.panel) Show(this->*screen.panel);
}

void UIManager::ToggleNavigation(bool toggle, bool instant) {
    if (_state != UIState::MENU || (toggle && TabBar::IsHidden())) return;
    if (toggle) Show(_pnlMenuNavigation, instant);
    else Hide(_pnlMenuNavigation, instant);
}

void UIManager::AttemptShowProgress(bool from3dShortcut) {
    if (!from3dShortcut) {
        const Event<>* progress = ScreenOf(_stateMenu).progress;
        if (progress && progress->HasHandlers()) {
            progress->Raise();
            return;
        }
    }
    ToggleNavigation(true, false);
    GetMenuTutorialActive();
}

void UIManager::OnGameUITransition(GameState state) {
    if (state == _stateGame) return;
    _stateGamePrev = _stateGame;
    TransitionOffGame(_stateGame, state);
    TransitionOnGame(_stateGame, state);
    _stateGame = state;
}

void UIManager::ShowFightHud(bool show) {
    for (auto* panel :
         {&_pnlGamePlayer, &_pnlGameControls, &_pnlGameJoystickController, &_pnlGameZeltQTE, &_pnlGameCamFade})
        if (show) Show(*panel);
        else Hide(*panel);
}

void UIManager::TransitionOffGame(GameState prevState, GameState newState) {
    switch (prevState) {
        case GameState::FIGHT:
            if (newState == GameState::PAUSE || newState == GameState::CHEAT) return Hide(_pnlGameJoystickController);
            if (newState == GameState::ENDGAME) Hide(_pnlGameNotification);
            return ShowFightHud(false);
        case GameState::PAUSE:
            Hide(_pnlGamePause);
            GameStateMachine::SetPauseStateActive(false);
            if (newState == GameState::FIGHT) GameStateMachine::EaseIn();
            Show(_pnlGameJoystickController);
            return JoystickController::OnGameResumeEvent(true);
        case GameState::RESULTS:
            return Hide(_pnlGameResults);
        case GameState::CHEAT:
            Hide(_pnlGameCheat);
            GameStateMachine::SetPauseStateActive(false);
            return Show(_pnlGameJoystickController);
        case GameState::ROUNDEND:
            Hide(_pnlGamePlayer);
            return Hide(_pnlGameRoundEnd);
        default:
            return;
    }
}

void UIManager::TransitionOnGame(GameState prevState, GameState newState) {
    switch (newState) {
        case GameState::FIGHT:
            if (prevState != GameState::PAUSE && prevState != GameState::CHEAT) ShowFightHud(true);
            return;
        case GameState::PAUSE:
            GameStateMachine::SetPauseStateActive(true);
            return Show(_pnlGamePause);
        case GameState::CHEAT:
            GameStateMachine::SetPauseStateActive(true);
            return Show(_pnlGameCheat);
        case GameState::RESULTS:
            PanelGameCinematicEvents::OnHideCinematicEvent(true);
            return Show(_pnlGameResults);
        case GameState::ROUNDEND:
            Show(_pnlGamePlayer);
            return Show(_pnlGameRoundEnd);
        default:
            return;
    }
}

void UIManager::OnInput_Back() {
    PopUpBase* popup = PopupManager::Instance ? PopupManager::Instance->ActivePopup() : nullptr;
    // The back key first skips the popup's animation.
    if (popup && popup->restrictBackbutton && MainButton::Skip()) return;
    if (popup && PopupManager::Instance->AttemptClosePopup()) return;
    // In a lesson, the back key does the same as the lesson's "Later" button.
    const bool isInLesson = TutorialEvents::IsInMenuLesson(), isAside = isInLesson && PanelTutorialEvents::IsAside;
    if (isInLesson && !isAside && !ConnectActive()) return PanelTutorialEvents::OnTutorialLeaveEvent();
    if (ConnectActive() || LoadActive()) return OnMenuShowToastEvent();
    if (_state == UIState::GAME) return BackInFight();
    const bool isAtDoor = IsActive(_pnlMenuEula) || _stateMenu == MenuState::INTRO_TOUCH;
    if (isAtDoor) return OnMenuQuitPopup();
    if (_state == UIState::MENU && (isAside || !TutorialEvents::Active())) BackInMenu();
    else OnMenuShowToastEvent();
}

void UIManager::BackInMenu() {
    if (BlockActive() && MainButton::Skip()) return;
    if (BlockActive() || NarrationActive()) return OnMenuShowToastEvent();
    if (_stateMenu == MenuState::RESULTS) return MainButton::Continue();
    if (_stateMenu == MenuState::SETTINGS) return OnMenuUITransitionEvent(StateMenuBack());
    const Ref<PanelBase> page = FrontPage();
    if (page && page->InTransition()) return void(RestartRoutine("BackWhenThere", BackWhenThere()));
    if (BackInSquadSelect()) return;
    if (const Event<>* back = ScreenOf(_stateMenu).back) back->Raise();
}

Routine UIManager::BackWhenThere() {
    for (Ref<PanelBase> page = FrontPage(); page && page->InTransition(); page = FrontPage()) co_await NextFrame();
    if (_state == UIState::MENU && !PopupManager::Instance->PopupActive()) OnInput_Back();
}

void UIManager::BackInFight() {
    if (_stateGame == GameState::PAUSE) return OnGameUITransitionEvent(_stateGamePrev);
    if (_stateGame == GameState::CHEAT) return OnGameUITransitionEvent(GameState::FIGHT);
    if (_stateGame == GameState::RESULTS) return MainButton::Continue();
    const Fight& fight = Fight::Current();
    if (_stateGame == GameState::ROUNDEND || (fight.IsInRing() && !fight.IsPausable())) return OnMenuShowToastEvent();
    const bool isCounting = GameStateMachine::State == ZELTGameState::Init;
    if (fight.stage == Fight::Stage::On && !isCounting) OnGameUITransitionEvent(GameState::PAUSE);
}

void UIManager::OnMenuShowToast() {
    Log::Debug("UIManager", "Can't go back right now");
    PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_BACK_INACTIVE"), 2);
}

void UIManager::OnMenuQuitPopup() {
    PopupManager::Ask("PanelPopupYesNo", "QuitPopup",
                      {.title = Localize("k_POP_QUIT_HEADER"),
                       .body = Localize("k_POP_QUIT_INFO"),
                       .closeButton = true,
                       .isDangerous = true},
                      {this, &UIManager::OnPopupButtonPressed});
}

// The text that says what the player loses by leaving this fight. Fights of the same mode can differ in this.
static const char* PriceOfLeaving(const Fight& fight) {
    const auto& event = MapPosition::Current().m_PvEEvent;
    if (PlayedFight::IsFreeToLeave()) return "k_POP_QUIT_GAME_INFO_FREE";
    if (fight.setup.fightType == eFightType::FIGHT_SURPRISE) return "k_POP_QUIT_GAME_INFO_SUP";
    if (VersusBout::IsByPoints()) return "k_POP_QUIT_GAME_INFO_DUEL";
    if (fight.setup.mode == eGameMode::PVP_EVENT) return "k_POP_QUIT_GAME_INFO_PVP";
    if (fight.setup.mode == eGameMode::PVE_EVENT && event && event->m_PvEMode && event->m_PvEMode->EndsWhenLost())
        return "k_POP_QUIT_GAME_INFO_RUN";
    if (!PlayedFight::KnocksOutLosers(fight)) return "k_POP_QUIT_GAME_INFO_ONLY";
    if (FreeRepair::IsDueAfterGivingUp()) return "k_POP_QUIT_GAME_INFO_REPAIRED";
    return fight.setup.mode == eGameMode::STORY_MODE ? "k_POP_QUIT_GAME_INFO" : "k_POP_QUIT_GAME_INFO_APART";
}

void UIManager::OnGameQuitPopup() {
    PopupManager::Ask("PanelPopupYesNo", "GameQuitPopup",
                      {.title = Localize("k_POP_QUIT_MATCH"),
                       .body = Localize(PriceOfLeaving(Fight::Current())),
                       .closeButton = true,
                       .isDangerous = true},
                      {this, &UIManager::OnPopupButtonPressed});
}

void UIManager::OnPopupButtonPressed(const std::string& tag, PopupButtonClick buttonclicktype, PopUpBase* typeobj) {
    if (buttonclicktype == PopupButtonClick::CloseButtonClick) return;
    if (typeobj) PopupManager::Instance->DeactivatePopup(typeobj);
    if (buttonclicktype != PopupButtonClick::RightButtonClick) return;
    if (tag != "GameQuitPopup") return engine::Loop::RequestQuit();
    PlayedFight::Leave();
}
