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
class EpisodeData;
class EpisodeNode;
class PanelBase;
struct TeamRequest;
enum class eDifficulty : int;
enum class GachaType : int;
enum class eGameMode : int;
enum class eGameState : int;
enum class eItemCategory : int;
enum class eItemsState : int;
enum class eLootState : int;
enum class eObjectivesState : int;
enum class eSocialState : int;
enum class eAlliancePage : int;
enum class eStoreDisplay : int;

// Owns the game's screens: which one is shown, in the menu and in a fight, and how each is loaded. Screens are reached
// through its events, so that the model never includes one.
class UIManager : public Component, public UIManagerEvents {
public:
    static Ref<UIManager> Instance;
    static MenuState StateMenuPrev() { return _stateMenuPrev; }  // the last mode's, or home
    static MenuState StateMenuBack();  // where the back key leads from a page beside them, such as the store
    static GameState StateGame() { return _stateGame; }
    static GameState StateGamePrev() { return _stateGamePrev; }
    static bool Loaded() { return _loaded; }
    static void Reset();  // forgets that the intro and the initialisation were done

    // --- scenes and their panels
    void LoadLevel(std::string_view scene);  // hides what is there behind the loading panel, then changes the scene
    PanelBase* LoadPanel(std::string_view path, SceneObject* parent);  // null without a layout or a class
    // Loads it in a later frame, behind the connecting overlay, and once for all who ask meanwhile. The answer comes
    // always, with null when there is none.
    void LoadPanelDynamic(std::string_view path, std::function<void(PanelBase*)> callback);
    void ResetTheme(bool refresh);
    void RefreshTheme();

    // --- going from screen to screen
    void OnMenuUITransition(MenuState state);
    MenuPlace Here() const { return {_stateMenu, _stateMenuPrev, _wayBack}; }
    void ReturnTo(const MenuPlace& place);  // and from there he goes back as if he had never left
    void ShowLoot(eLootState page);
    void ShowObjectives(eObjectivesState page);  // NONE: the one that was shown last
    void ShowLootClaim(GachaType gacha);         // where those that are ready are opened, this one first
    void ShowStoreTab(int section, eStoreDisplay display);
    // Where such things are sold (subType1 -1: any of the category), or one product; with `popup` its details too.
    void ShowStoreCategory(eItemCategory item, int subType1, bool popup = false);
    void ShowStoreProduct(const std::string& productID, bool popup = true, bool isAsked = true, int packs = 1);
    void ShowSocial(eSocialState page, const std::string& message = {});  // whose id begins so is read first
    void ShowAlliance(eAlliancePage page);
    void ShowRivals();
    using Robots = std::vector<Ptr<CharacterDetails>>;
    void ShowItems(const Ptr<CharacterDetails>& robot, eItemsState state);  // kits for it, or boosts, in front
    // Who goes into a fight. It stands in front of the screen that offers the fight, which comes back with the back
    // key; the callback gets the robots.
    void ShowSquadSelect(eGameMode mode, const Ptr<EpisodeData>& epData, eDifficulty diff, const Robots& team,
                         EpisodeNode& node, int fight, Callback<const Robots&> callback);
    void HideSquadSelect();
    void ShowSquadSelectTeam(const TeamRequest& request);  // the team's builder
    void HideSquadSelectTeam();
    void LeaveSquads(MenuState screen);  // back to that screen, if one of the two stands or waits in front of it
    void OnGameUITransition(GameState state);
    void OnInput_Back();
    void ToggleNavigation(bool toggle, bool instant);
    void AttemptShowProgress(bool from3dShortcut);  // after a return to the menu
    // Whether a screen may open now. A mode that is played online says why not, or asks whoever has no account for a
    // name, and then goes there.
    static bool MayOpen(MenuState state);

    // --- overlays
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
    bool IsAtRest() const;         // on no page where the player is in the middle of something
    static bool IsOnResults();     // of a fight, in the ring or after one that has played itself
    bool NarrationActive() const;  // also while it comes in

    // --- the tutorial's gates: which step is due
    void GetMenuTutorialActive();
    bool GetGameplayTutorialActive(bool askedInMenu = false);  // true when it has prepared a guided fight
    void GetMenuTutorialActive_RESET_ONLY();

    static std::string GetUserName();

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

    // Every panel that the manager loads. A destroyed one reads as absent, and the next scene loads it anew. No bubble
    // with buttons opens beside a player's name: a press leads to his page, which has all that can be done with him.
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
    struct PanelPlace {  // a panel's place here, and its resource below "03_UI_Assets/Prefabs/"
        Ref<PanelBase> UIManager::*panel = nullptr;
        const char* path = nullptr;
    };
    struct MenuScreen : PanelPlace {
        MenuState state = MenuState::NULL_;
        const Event<>* back = nullptr;      // the back key was pressed on it
        const Event<>* progress = nullptr;  // the player has come back to it from a fight
        bool online = false;                // not without the services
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

    static const MenuScreen& ScreenOf(MenuState state);  // its row in UIManager_Screens.cpp, or an empty one
    void GoTo(MenuState state, std::function<void()> arrived);
    void KeepWayBack(MenuState next);
    Ref<PanelBase> FrontScreen() const;
    Ref<PanelBase> FrontPage() const;  // that the player sees, or that comes in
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
    std::vector<MenuState> _wayBack;  // of such pages, opened from one another
    static GameState _stateGame, _stateGamePrev;
    static bool _loaded, _startComplete, _firstLoad;

    Ref<SceneObject> _logoScreen;
    std::map<std::string, std::vector<std::function<void(PanelBase*)>>> loading;  // who waits for which panel
    MenuState _stateSquadSelect = MenuState::NULL_;  // in front of which the choice of a squad waits
    MenuState _stateSquadTeam = MenuState::NULL_;    // the same of the team's builder
    MenuState _stateBeforeFight = MenuState::NULL_;  // the screen from which the player went there, and comes back to
    bool bGameCurrenciesSynced = false;
    bool countryInitialized = false;  // whether alliances are open to this player is decided once
};
