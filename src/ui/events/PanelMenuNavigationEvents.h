#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// The bar of tabs below every menu screen, without its widgets.
struct PanelMenuNavigationEvents {
    MEMBER_ENUM(NavigationState, HOME, SQUAD, STORY, VERSUS, EVENTS, ALLIANCE, LOOT, STORE, SOCIAL)

    static Event<NavigationState> OnAttemptNavigationEvent;  // go there
    static Event<NavigationState> OnRefreshNavigationEvent;  // what that tab's badge counts has changed
    static Event<> OnScreenShownEvent;                 // another screen of the menu, however the player came there
    static Event<bool /*shown*/> OnToggleEvent;        // the bar as a whole: TabBar asks for it
    static NavigationState State() { return _state; }  // the highlighted tab

protected:
    static NavigationState _state;
};
