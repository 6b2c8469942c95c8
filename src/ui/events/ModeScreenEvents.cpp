#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

Event<> PanelMenuEventsEvents::OnEventsRefreshEvent;
Event<Ptr<EventData>> PanelMenuEventsEvents::OnSelectEventEvent;
Event<bool> PanelMenuVersusEvents::OnVersusEventRefreshEvent;
Event<Ptr<EventData>> PanelMenuVersusEvents::OnVersusEventSelectEvent, PanelMenuVersusEvents::OnVersusEventRewardsEvent,
    PanelMenuVersusEvents::OnVersusEventLeaderboardEvent;
Event<> PanelMenuVersusEvents::OnVersusRivalsSelectEvent;
Event<int> PanelMenuVersusEvents::OnRivalsDefenseSelectEvent;
Event<const std::string&> PanelMenuVersusEvents::OnRivalsRevengeSelectEvent;
