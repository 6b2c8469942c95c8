#include "screens/events/PanelMenuNavigationEvents.h"

Event<PanelMenuNavigationEvents::NavigationState> PanelMenuNavigationEvents::OnAttemptNavigationEvent,
    PanelMenuNavigationEvents::OnRefreshNavigationEvent;
Event<> PanelMenuNavigationEvents::OnScreenShownEvent;
PanelMenuNavigationEvents::NavigationState PanelMenuNavigationEvents::_state = NavigationState::HOME;
