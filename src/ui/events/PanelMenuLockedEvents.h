#pragma once
#include "engine/base/Event.h"
#include "ui/events/PanelMenuNavigationEvents.h"

// The cover over a mode that the player can't use yet: its level is too low, or it needs a login.
struct PanelMenuLockedEvents {
    using NavigationState = PanelMenuNavigationEvents::NavigationState;
    using LoginCallback = Callback<bool /*login*/>;

    static Event<NavigationState, bool /*instant*/> OnShowLockedEvent;
    static Event<NavigationState, bool /*instant*/, LoginCallback> OnShowLoginEvent;
    static Event<bool /*instant*/> OnHideLockedEvent;
    // The login that its button starts; whoever owns the accounts listens and answers with the callback.
    static Event<Callback<bool /*signed in, and not as a guest*/>> OnAttemptLoginEvent;
};
