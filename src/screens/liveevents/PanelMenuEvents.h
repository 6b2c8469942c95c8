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

// The page of the live events: their cards by category, then the difficulties of the chosen event, then its map.
class PanelMenuEvents : public ModeHub, public PanelMenuEventsEvents {
public:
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

    struct Count {  // a word and a number on one of the map's buttons
        const char* word;
        std::string number;
    };
    virtual eGameMode Mode() const { return eGameMode::PVE_EVENT; }
    virtual Ptr<EventData>& Played() const;
    virtual std::string& LastLeague() const;  // league id of the event that the player entered last
    virtual const char* TileResource() const { return "03_UI_Assets/Prefabs/Menu/PanelMenuEventsObject"; }
    virtual void LoadEvents();
    virtual void ComeTo(Ptr<EventData> event);
    virtual bool EnterEvent() { return false; }  // true if the event has opened a page of its own
    // Whether the first visit since the program's start leads back to the map on which the player was.
    virtual bool BeginsOnMap() const { return true; }
    virtual Count Completions() const;     // how often the player has completed a map of the event
    virtual void ShowCompletions() const;  // opens a popup about what the player's completed maps change
    virtual void ShowPlayers();
    virtual bool IsMapOver() const { return false; }  // whether nothing is left to fight for on the map
    virtual void LeaveMap();
    // Shows the points that the player has won in the fight that has just ended.
    virtual Routine DelayedTellPoints() { co_return; }

    void InitializePages();  // creates the pages that live events and the alliance's events share
    void Go(eEventsState state);
    static bool HasFought();  // whether the player has just come from a fight on an event's map
    void GoOn();
    void DisplayEvents(List<EventData> events);
    void ShowBoss(const List<EventData>& events);
    void GoToMap();  // or to another page if the player isn't on a map any more
    void FollowGroup();
    void ShowNodes(bool progress);
    bool IsRunning();
    void PayEntry(int difficulty);
    void Enter(int difficulty);
    void OnEventsProgress() { RestartRoutine("DelayedEventsProgress", DelayedEventsProgress()); }
    void CountCompletions();
    void ToggleChat(bool shown);
    void ShowChatButton();
    Ptr<EventData> eventData;

private:
    struct Fight {
        Ptr<EventData> event;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();

    void Resume();
    Routine DelayedEnterAsked();

    std::vector<std::string> LoadNav(const List<EventData>& events);

    Routine DelayedCheckPlace(Ptr<EventData> event);

    void SelectEvent(Ptr<EventData> event);
    void SelectEpisode(int difficulty);
    void EnterAnew(int difficulty);
    void Confirm(const char* tag, std::string title, std::string body, std::function<void()> then);
    void OnEventsTimerCompleted();

    PanelMenuNodeSelect::Place CurrentPlace() const;
    bool HasWon() const;
    bool EndsWithOthers();
    void OnNodeSelect(int node, int fight);
    Routine DelayedEventsProgress();
    Routine WatchEvent();

    void InitializeGroup();
    void ShowGroup();
    void ShowPlayersAt(int node);
    void OnGroupChanged(EventData& event);
    Routine DelayedFollowGroup();

    EventsSubNavigationInfo _navButtonList;
    std::string _selectedCategory;
    std::int64_t _cameAt = 0;  // time when the player came to this page
    std::string _asked;        // league id of the event that the player asked for
    std::vector<Ref<PanelMenuEventsObject>> eventObjects;
};
