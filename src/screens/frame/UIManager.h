#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "ui/PopupManager.h"
#include "ui/events/UIManagerEvents.h"

class CharacterDetails;
class PanelBase;
struct SquadRequest;
struct TeamRequest;
enum class GachaType : int;
enum class eGameState : int;
enum class eItemCategory : int;
enum class eItemsState : int;
enum class eLootState : int;
enum class eObjectivesState : int;
enum class eSocialState : int;
enum class eAlliancePage : int;
enum class eStoreDisplay : int;

// Owns the game's screens, in the menu and in a fight: it loads them and decides which one is shown.
class UIManager : public Component, public UIManagerEvents {
public:
    static Ref<UIManager> Instance;
    // The main screen that the player left last: the home screen, the squad, the loot or a mode.
    static MenuState StateMenuPrev() { return _stateMenuPrev; }
    // Where the back key leads from a screen such as the store, which belongs to no mode.
    static MenuState StateMenuBack();
    static GameState StateGamePrev() { return _stateGamePrev; }
    static bool Loaded() { return _loaded; }
    static void Reset();  // makes the next start show the title screen again

    void Load(MenuState state) { LoadMissing({ScreenOf(state)}); }
    void LoadLevel(std::string_view scene);
    PanelBase* LoadPanel(std::string_view path, SceneObject* parent);  // null if the layout or its class doesn't exist
    // Loads a panel in a later frame, behind the "connecting" overlay.
    void LoadPanelDynamic(std::string_view path, std::function<void(PanelBase*)> callback);
    void ResetTheme(bool refresh);
    void RefreshTheme();

    void OnMenuUITransition(MenuState state);
    MenuPlace Here() const { return {_stateMenu, _stateMenuPrev, _wayBack}; }
    // Returns to a screen, where the back key then works as if the player had never left.
    void ReturnTo(const MenuPlace& place);
    void ShowLoot(eLootState page);
    void ShowObjectives(eObjectivesState page);  // `page` NONE: the page that was shown last
    void ShowLootClaim(GachaType gacha);         // opens the loot cases that are ready, beginning with `gacha`
    void ShowStoreTab(int section, eStoreDisplay display);
    // Opens the page of the store that sells such items (subType1 -1: any of the category), or one product. With
    // `popup`, the product's details open, too.
    void ShowStoreCategory(eItemCategory item, int subType1, bool popup = false);
    void ShowStoreProduct(const std::string& productID, bool popup = true, bool isAsked = true, int packs = 1);
    void ShowSocial(eSocialState page, const std::string& message = {});
    void ShowAlliance(eAlliancePage page);
    void ShowRivals();
    using Robots = std::vector<Ptr<CharacterDetails>>;
    // Opens a popup with items of this kind, such as kits or boosts.
    void ShowItems(const Ptr<CharacterDetails>& robot, eItemsState state);
    // Opens the choice of robots for a fight, in front of the screen that offers the fight.
    void ShowSquadSelect(const SquadRequest& request);
    void HideSquadSelect();
    void ShowSquadSelectTeam(const TeamRequest& request);
    void HideSquadSelectTeam();
    void LeaveSquads(MenuState screen);
    void OnGameUITransition(GameState state);
    void OnInput_Back();
    void ToggleNavigation(bool toggle, bool instant);
    // Lets the screen show what the last fight has changed, or else begins the next lesson.
    void AttemptShowProgress(bool from3dShortcut);
    // Whether a screen can open now. If not, a text or a popup tells the player.
    static bool MayOpen(MenuState state);

    void ShowLoading();
    void HideLoading();
    void ShowBlocker();
    void HideBlocker();
    void ShowLogo();
    void HideLogo();
    bool ConnectActive() const { return IsActive(_pnlConnect); }
    bool LoadActive() const { return IsActive(_pnlLoading); }
    bool BlockActive() const { return IsActive(_pnlBlocker); }
    bool NavigationActive() const { return IsActive(_pnlMenuNavigation); }
    bool IsAtRest() const;         // the tab bar is visible, or the player looks at messages or goals
    static bool IsOnResults();     // the player sees the results of a fight, also of one that played itself
    bool NarrationActive() const;  // a dialogue is shown or is just opening

    void GetMenuTutorialActive();
    // Returns true if it has prepared a fight with instructions.
    bool GetGameplayTutorialActive(bool askedInMenu = false);
    void GetMenuTutorialActive_RESET_ONLY();

    static std::string GetUserName();

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

    Ref<PanelBase> _pnlLoading, _pnlConnect, _pnlBlocker, _pnlNotification, _pnlNotificationText, _pnlTooltip,
        _pnlTutorial, _pnlTutorialProgress;
    Ref<PanelBase> _pnlMenuIntro, _pnlMenuBackground, _pnlMenuPlayer, _pnlMenuNavigation, _pnlMenuSubNavigation,
        _pnlMenuHome, _pnlMenuSquadInfo, _pnlMenuStory, _pnlMenuAlliance, _pnlMenuVersus, _pnlMenuEvents, _pnlMenuLoot,
        _pnlMenuStore, _pnlMenuSettings, _pnlMenuSocial, _pnlMenuObjectives, _pnlMenuEula, _pnlMenuSquadSelectTeam,
        _pnlMenuSquadSelect, _pnlMenuNarration, _pnlMenuLocked, _pnlMenuAICheat;
    Ref<PanelBase> _pnlGameNotification, _pnlGamePlayer, _pnlGamePause, _pnlGameCheat, _pnlGameResults,
        _pnlGameControls, _pnlGameZeltQTE, _pnlGameCamFade, _pnlGameCinematic, _pnlGameJoystickController,
        _pnlGameRoundEnd, _pnlGameRoundText, _pnlIngameTutorial;

private:
    struct PanelPlace {
        Ref<PanelBase> UIManager::*panel = nullptr;
        const char* path = nullptr;
    };
    struct MenuScreen : PanelPlace {
        MenuState state = MenuState::NULL_;
        const Event<>* back = nullptr;      // raised when the back key is pressed on this screen
        const Event<>* progress = nullptr;  // raised when the player returns to this screen from a fight
        bool online = false;                // needs the online services
    };
    static bool IsActive(const Ref<PanelBase>& panel);
    void LoadMissing(std::initializer_list<PanelPlace> slots);
    void Show(const Ref<PanelBase>& panel, bool instant = false);
    void Hide(const Ref<PanelBase>& panel, bool instant = false);

    void OnLevelLoad(const std::string& scene, engine::LoadMode mode);
    void OnLevelLoadUI(eGameState state);
    Routine DelayedStart();
    Routine DelayedLoadLevel(std::string scene);
    Routine DelayedUnloadPanels();
    Routine DelayedLoadPanelDynamic(std::string path);
    void GiveUpLoading();
    void SetSceneState(UIState state);

    Routine DelayedLoadIntro();
    Routine DelayedLoadInitialization();
    Routine WaitForTerms();
    Routine WaitForServices();
    bool DecideFirstFight();
    Routine DelayedLoadMenu();
    Routine LoadMenuPanels();
    void DecideAlliance();
    Routine ShowIntro();
    MenuState FirstScreen() const;
    Routine DelayedLoadHUD();

    static const MenuScreen& ScreenOf(MenuState state);  // the screen's row in UIManager_Screens.cpp, or an empty one
    void GoTo(MenuState state, std::function<void()> arrived);
    void KeepWayBack(MenuState next);
    Ref<PanelBase> FrontScreen() const;
    Ref<PanelBase> FrontPage() const;
    bool BackInSquadSelect();
    void ShowScreenAnew();
    void TransitionOffMenu(MenuState prevState, MenuState newState);
    void TransitionOnMenu(MenuState prevState, MenuState newState);
    void TransitionOffGame(GameState prevState, GameState newState);
    void TransitionOnGame(GameState prevState, GameState newState);
    void ShowFightHud(bool show);
    void BackInMenu();
    Routine BackWhenThere();
    void BackInFight();
    void OnMenuShowToast();
    void OnMenuQuitPopup();
    void OnGameQuitPopup();
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick buttonclicktype, PopUpBase* typeobj);

    Routine DelayedUpdateDropDown();
    Routine DelayedUpdateEnergy();
    Routine DelayedUpdateQuests();
    Routine DelayedUpdateInventory();
    Routine DelayedShowAnnouncement();

    static MenuState _stateMenuPrev;
    std::vector<MenuState> _wayBack;  // screens to which the back key returns before the main screen, the latest last
    static GameState _stateGamePrev;
    static bool _loaded, _startComplete, _firstLoad;

    Ref<SceneObject> _logoScreen;
    // Callbacks of `LoadPanelDynamic`, by the path of the panel that they wait for.
    std::map<std::string, std::vector<std::function<void(PanelBase*)>>> loading;
    MenuState _stateSquadSelect = MenuState::NULL_;
    MenuState _stateSquadTeam = MenuState::NULL_;
    MenuState _stateBeforeFight = MenuState::NULL_;
    bool bGameCurrenciesSynced = false;
    bool countryInitialized = false;  // it is decided whether this player may use alliances, which happens only once
};
