#pragma once
#include <functional>
#include <optional>

#include "app/GameTypes.h"
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "progression/events/EventsSubNavigationInfo.h"
#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/hub/ModeHub.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"

class PanelMenuEventsObject;

// The live events: their cards by category, the difficulties of the one that is chosen, and its map. Who went into a
// fight from here comes back to the map, and sees there what he has won.
class PanelMenuEvents : public ModeHub, public PanelMenuEventsEvents {
public:
    MEMBER_ENUM(eEventsState, NONE = -2, LOCKED, EVENTS, SELECT_EPISODE, SELECT_NODE)
    eEventsState State() const { return eEventsState(Page()); }

    HANDLER(OnButton_Difficulties);
    HANDLER(OnButton_Rewards);

protected:
    WIDGET(SceneObject, objEvents);
    WIDGET(UIScrollView, scrollEvents);
    WIDGET(UIGrid, gridEvents);
    WIDGET(SceneObject, objEmpty);
    WIDGET(PanelMenuEpisodeSelect, panelDifficulties);
    WIDGET(PanelMenuNodeSelect, panelNodes);
    WIDGET(SceneObject, objNodeButtons);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

private:
    struct Fight {  // that was entered from here
        Ptr<EventData> event;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();

    void Go(eEventsState state);
    void Resume();
    void LeaveMap();  // to where the player came from

    // the list: PanelMenuEvents_List.cpp
    void LoadEvents();
    std::vector<std::string> LoadNav(const List<EventData>& events);
    void DisplayEvents(const List<EventData>& events);

    // the way in: PanelMenuEvents_Entry.cpp
    void SelectEvent(Ptr<EventData> event);
    void SelectEpisode(int difficulty);
    void EnterAnew(int difficulty);
    void Confirm(const char* tag, std::string title, std::string body, std::function<void()> then);
    bool IsRunning();
    void PayEntry(int difficulty);
    void Enter(int difficulty);
    void OnEventsTimerCompleted();  // the event has ended under the player

    // the map, and what a fight has changed there: PanelMenuEvents_Map.cpp
    PanelMenuNodeSelect::Place CurrentPlace() const;
    bool HasWon() const;  // the fight that was entered from here
    void ShowNodes(bool progress);
    void OnNodeSelect(int node, int fight);
    void OnEventsProgress();
    Routine DelayedEventsProgress();
    Routine WatchEvent();

    EventsSubNavigationInfo _navButtonList;
    std::string _selectedCategory;
    Ptr<EventData> eventData;  // that the player has chosen
    std::vector<Ref<PanelMenuEventsObject>> eventObjects;
    bool progressActive = false;
};
