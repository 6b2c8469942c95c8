#pragma once
#include "engine/base/Event.h"
#include "ui/events/PanelMenuNavigationEvents.h"

// The cover over a game mode that the player can't use yet, because of a low level or a missing login.
struct PanelMenuLockedEvents {
    using NavigationState = PanelMenuNavigationEvents::NavigationState;
    using LoginCallback = Callback<bool /*login*/>;

    static Event<NavigationState, bool /*instant*/> OnShowLockedEvent;
    static Event<NavigationState, bool /*instant*/, LoginCallback> OnShowLoginEvent;
    static Event<bool /*instant*/> OnHideLockedEvent;
    // The player pressed the login button. Call the callback with the result.
    static Event<Callback<bool /*signed in, and not as a guest*/>> OnAttemptLoginEvent;
};
