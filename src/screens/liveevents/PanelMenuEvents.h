#pragma once
#include <functional>
#include <optional>

#include "core/GameTypes.h"
#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"
#include "progression/events/EventsSubNavigationInfo.h"
#include "screens/alliance/chat/PanelMenuNodeSelectChat.h"
#include "screens/hub/ModeHub.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "ui/events/PanelMenuEventsEvents.h"

class PanelMenuEventsObject;

// The live events: their cards by category, the difficulties of the one that is chosen, and its map. Who went into a
// fight from here comes back to the map, and sees there what he has won.
class PanelMenuEvents : public ModeHub, public PanelMenuEventsEvents {
public:
    // No page chooses a team for the whole event: who goes is said before each fight (MapFight::ShowSquad).
    MEMBER_ENUM(eEventsState, NONE = -2, LOCKED, EVENTS, SELECT_EPISODE, SELECT_NODE, SELECT_BATTLEGROUP = 5)
    eEventsState State() const { return eEventsState(Page()); }

    void ForgetFight() override;

    HANDLER(OnButton_Difficulties);
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Completions);
    HANDLER(OnButton_Chat);
    HANDLER(OnButton_Players);

protected:
    WIDGET(SceneObject, objEvents);
    WIDGET(UIScrollView, scrollEvents);
    WIDGET(UIGrid, gridEvents);
    WIDGET(SceneObject, objEmpty);
    WIDGET(PanelMenuEpisodeSelect, panelDifficulties);
    WIDGET(PanelMenuNodeSelect, panelNodes);
    WIDGET(SceneObject, objNodeButtons);
    WIDGET(UILabel, labelBack, Optional);
    WIDGET(SceneObject, buttonCompletions);
    WIDGET(UILabel, labelCompletions);
    WIDGET(UILabel, labelCompletionsWord);
    WIDGET(SceneObject, buttonPlayers);
    WIDGET(SceneObject, buttonChat);
    WIDGET(SceneObject, objChatBadge);
    WIDGET(SceneObject, objChat);
    WIDGET(PanelMenuNodeSelectChat, panelChat);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    struct Count {  // on a button of the map
        const char* word;
        std::string number;
    };
    // --- what the events of an alliance have otherwise
    virtual eGameMode Mode() const { return eGameMode::PVE_EVENT; }
    virtual Ptr<EventData>& Played() const;   // the game's own note of it
    virtual std::string& LastLeague() const;  // that the player has played; it is saved with him
    virtual const char* TileResource() const { return "03_UI_Assets/Prefabs/Menu/PanelMenuEventsObject"; }
    virtual void LoadEvents();                          // the list
    virtual void ComeTo(Ptr<EventData> event);          // from its card, or from news of it
    virtual bool EnterEvent() { return false; }         // by a way of its own
    virtual bool BeginsOnMap() const { return true; }   // where he was when the program was closed
    virtual Count Completions() const;                  // so often the player has finished a map of the event
    virtual void ShowCompletions() const;               // what that has changed
    virtual void ShowPlayers();                         // who fights in the event
    virtual bool IsMapOver() const { return false; }    // nothing is left to fight for there
    virtual void LeaveMap();                            // to where the player came from
    virtual Routine DelayedTellPoints() { co_return; }  // that the last fight has won

    void InitializePages();  // that all events have
    void Go(eEventsState state);
    static bool HasFought();  // he comes from a fight that was entered here, until GoOn
    void GoOn();              // where the player was, or back from a fight
    void DisplayEvents(List<EventData> events);
    void ShowBoss(const List<EventData>& events);
    void GoToMap();      // or back, when it is finished
    void FollowGroup();  // the others have gone on
    void ShowNodes(bool progress);
    bool IsRunning();
    void PayEntry(int difficulty);
    void Enter(int difficulty);
    void OnEventsProgress() { RestartRoutine("DelayedEventsProgress", DelayedEventsProgress()); }
    void CountCompletions();
    void ToggleChat(bool shown);
    void ShowChatButton();     // with what is new there
    Ptr<EventData> eventData;  // that the player has chosen

private:
    struct Fight {  // that was entered from here
        Ptr<EventData> event;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();

    void Resume();
    Routine DelayedEnterAsked();

    // the list: PanelMenuEvents_List.cpp
    std::vector<std::string> LoadNav(const List<EventData>& events);

    // where he is, before an event that lets in only who is near: PanelMenuEvents_Place.cpp
    Routine DelayedCheckPlace(Ptr<EventData> event);

    // the way in: PanelMenuEvents_Entry.cpp
    void SelectEvent(Ptr<EventData> event);
    void SelectEpisode(int difficulty);
    void EnterAnew(int difficulty);
    void Confirm(const char* tag, std::string title, std::string body, std::function<void()> then);
    void OnEventsTimerCompleted();  // the event has ended under the player

    // the map, and what a fight has changed there: PanelMenuEvents_Map.cpp
    PanelMenuNodeSelect::Place CurrentPlace() const;
    bool HasWon() const;  // the fight that was entered from here
    bool EndsWithOthers();
    void OnNodeSelect(int node, int fight);
    Routine DelayedEventsProgress();
    Routine WatchEvent();

    // what a group does together: PanelMenuEvents_Together.cpp
    void InitializeGroup();
    void ShowGroup();
    void ShowPlayersAt(int node);
    void OnGroupChanged(EventData& event);
    Routine DelayedFollowGroup();

    EventsSubNavigationInfo _navButtonList;
    std::string _selectedCategory;
    std::int64_t cameAt = 0;  // to this page
    std::string _asked;       // the league whose card he came for, which stands first
    std::vector<Ref<PanelMenuEventsObject>> eventObjects;
};
