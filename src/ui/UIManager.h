#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "app/GameTypes.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class PanelBase;

// Owns the game's screens: which one is shown, in the menu and in a fight, and how each is loaded. Screens are reached
// through the events here, so that the model never includes one.
class UIManager : public Component {
public:
    MEMBER_ENUM(UIState, NULL_, LOAD, INTRO, INITIALIZATION, MENU, GAME)
    MEMBER_ENUM(MenuState, NULL_, INTRO_TOUCH, INTRO, HOME, SQUAD, STORY, ALLIANCE, VERSUS, EVENTS, LOOT, ITEMS, STORE,
                ENERGY, SETTINGS, SOCIAL, TTL, OBJECTIVES, RESULTS = 50)
    MEMBER_ENUM(GameState, NULL_, FIGHT, EVENT, PAUSE, ENDGAME, RESULTS, REWARDS, CHEAT, ROUNDEND, ITEMS)

    static Ref<UIManager> Instance;
    static UIState State() { return _state; }
    static MenuState StateMenu() { return _stateMenu; }
    static MenuState StateMenuPrev() { return _stateMenuPrev; }
    static GameState StateGame() { return _stateGame; }
    static GameState StateGamePrev() { return _stateGamePrev; }
    static bool IntroComplete, InitializationComplete;
    static bool Loaded() { return _loaded; }
    static bool StartComplete() { return _startComplete; }
    static void Reset();  // forgets that the intro and the initialisation were done

    static Event<> OnMenuQuitPopupEvent, OnMenuShowToastEvent, OnGameQuitPopupEvent;
    static Event<MenuState> OnMenuUITransitionEvent;
    static Event<GameState> OnGameUITransitionEvent;
    static Event<int> OnMenuSubstateChangeEvent;
    static Event<int> OnExperienceChangeEvent;
    static Event<int, int> OnTrophiesChangeEvent;
    static Event<std::int64_t, int, const std::string&> OnSoftCurrencyChangeEvent, OnHardCurrencyChangeEvent;

    void LoadLevel(std::string_view scene);
    PanelBase* LoadPanel(std::string_view path, SceneObject* parent);
    void LoadPanelDynamic(std::string_view path, std::function<void(PanelBase*)> callback);
    void SetFirstLoad_Override(bool value) { _firstLoad = value; }
    void ShowLoading(bool instantly);
    void HideLoading();

    void Created() override;
    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    static UIState _state;
    static MenuState _stateMenu, _stateMenuPrev;
    static GameState _stateGame, _stateGamePrev;
    static bool _loaded, _startComplete, _firstLoad;
};
