#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/events/PanelMenuVersusEvents.h"

Event<> PanelMenuEventsEvents::OnEventsRefreshEvent, PanelMenuEventsEvents::OnEventsProgressResetEvent,
    PanelMenuEventsEvents::OnEventsTimerCompletedEvent;
Event<Ptr<EventData>> PanelMenuEventsEvents::OnSelectEventEvent;
Event<int> PanelMenuEventsEvents::OnAttemptEventsNavigationEvent;
Event<bool> PanelMenuVersusEvents::OnVersusEventRefreshEvent;
