#include "screens/events/PanelMenuNavigationEvents.h"

Event<PanelMenuNavigationEvents::NavigationState> PanelMenuNavigationEvents::OnAttemptNavigationEvent,
    PanelMenuNavigationEvents::OnRefreshNavigationEvent;
PanelMenuNavigationEvents::NavigationState PanelMenuNavigationEvents::_state = NavigationState::HOME;
