#include "ui/events/PanelMenuNavigationEvents.h"

Event<PanelMenuNavigationEvents::NavigationState> PanelMenuNavigationEvents::OnAttemptNavigationEvent,
    PanelMenuNavigationEvents::OnRefreshNavigationEvent;
Event<> PanelMenuNavigationEvents::OnScreenShownEvent;
Event<bool> PanelMenuNavigationEvents::OnToggleEvent;
PanelMenuNavigationEvents::NavigationState PanelMenuNavigationEvents::_state = NavigationState::HOME;
