#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The bar of tabs at the bottom of the menu's screens.
struct PanelMenuNavigationEvents {
    MEMBER_ENUM(NavigationState, HOME, SQUAD, STORY, VERSUS, EVENTS, ALLIANCE, LOOT, STORE, SOCIAL)

    static Event<NavigationState> OnAttemptNavigationEvent;
    static Event<NavigationState> OnRefreshNavigationEvent;  // the number on this tab may have changed
    static Event<> OnScreenShownEvent;
    // To hide or show the bar, use `TabBar`.
    static Event<bool /*shown*/> OnToggleEvent;
    static NavigationState State() { return _state; }  // the highlighted tab

protected:
    static NavigationState _state;
};
