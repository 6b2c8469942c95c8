#pragma once
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

namespace engine {
class SceneObject;
}

// The screens of the game, and how game logic opens them.
struct UIManagerEvents {
    MEMBER_ENUM(UIState, NULL_, LOAD, INTRO, INITIALIZATION, MENU, GAME)
    MEMBER_ENUM(MenuState, NULL_, INTRO_TOUCH, INTRO, HOME, SQUAD, STORY, ALLIANCE, VERSUS, EVENTS, LOOT, ITEMS, STORE,
                SETTINGS = 13, SOCIAL, OBJECTIVES = 16, RESULTS = 50)
    MEMBER_ENUM(GameState, NULL_, FIGHT, PAUSE, ENDGAME, RESULTS, REWARDS, CHEAT, ROUNDEND, ITEMS)

    // The screen that the player is on, and the screens to which the back key leads.
    struct MenuPlace {
        MenuState screen = MenuState::NULL_, before = MenuState::NULL_;
        std::vector<MenuState> wayBack;
    };

    static inline Event<> OnMenuQuitPopupEvent, OnMenuShowToastEvent, OnGameQuitPopupEvent;
    static inline Event<MenuState> OnMenuUITransitionEvent;
    static inline Event<MenuState /*from*/, MenuState /*to*/> OnScreenChangeEvent;
    static inline Event<GameState> OnGameUITransitionEvent;
    static inline Event<int> OnMenuSubstateChangeEvent;
    static inline Event<int> OnExperienceChangeEvent;

    static inline Event<std::string_view> OnLoadLevelEvent;
    static inline Event<bool> OnShowLoadingEvent;
    static inline Event<> OnContentReadyEvent;  // the content and the save are loaded
    static inline Event<engine::SceneObject&> OnMenuLoadedEvent;
    static inline Event<> OnMenuShownEvent;  // the first screen is open, after the start or a fight

    static inline bool IntroComplete = false, InitializationComplete = false;

    static UIState State() { return _state; }
    static MenuState StateMenu() { return _stateMenu; }
    static GameState StateGame() { return _stateGame; }

protected:
    static inline UIState _state{};
    static inline MenuState _stateMenu{};
    static inline GameState _stateGame{};
};
