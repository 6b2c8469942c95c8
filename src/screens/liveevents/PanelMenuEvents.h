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

// The page of the live events: their cards by category, then the difficulties of the chosen event, then its map. After
// a fight that began here, the player comes back to the map, and sees there what a victory has changed.
class PanelMenuEvents : public ModeHub, public PanelMenuEventsEvents {
public:
    // There is no page to choose a team for a whole event: the player chooses the robots before each fight
    // (MapFight::ShowSquad).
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
    // --- what differs in the events of an alliance
    virtual eGameMode Mode() const { return eGameMode::PVE_EVENT; }
    virtual Ptr<EventData>& Played() const;   // the event that is being played, as the game remembers it
    virtual std::string& LastLeague() const;  // the event that the player entered last, which is saved
    virtual const char* TileResource() const { return "03_UI_Assets/Prefabs/Menu/PanelMenuEventsObject"; }
    virtual void LoadEvents();                   // fills the list of cards
    virtual void ComeTo(Ptr<EventData> event);   // opens an event from its card, or from news about it
    virtual bool EnterEvent() { return false; }  // true: the event has opened a page of its own
    // True: after a new start of the program the player is back on the map.
    virtual bool BeginsOnMap() const { return true; }
    virtual Count Completions() const;                  // how often the player has completed a map of the event
    virtual void ShowCompletions() const;               // opens a popup about what the player's completed maps change
    virtual void ShowPlayers();                         // lists the players who take part in the event
    virtual bool IsMapOver() const { return false; }    // nothing is left to fight for on the map
    virtual void LeaveMap();                            // goes back to the page before the map
    virtual Routine DelayedTellPoints() { co_return; }  // counts the points that the last fight has won

    void InitializePages();  // sets up the pages that live events and the alliance's events share
    void Go(eEventsState state);
    static bool HasFought();  // the player comes from a fight that began here
    void GoOn();              // opens the page where the player was, or the map after a fight
    void DisplayEvents(List<EventData> events);
    void ShowBoss(const List<EventData>& events);
    void GoToMap();      // opens the map, or another page if the player isn't on a map any more
    void FollowGroup();  // updates the map after the other players of the group have won fights
    void ShowNodes(bool progress);
    bool IsRunning();
    void PayEntry(int difficulty);
    void Enter(int difficulty);
    void OnEventsProgress() { RestartRoutine("DelayedEventsProgress", DelayedEventsProgress()); }
    void CountCompletions();
    void ToggleChat(bool shown);
    void ShowChatButton();     // shows the button of the chat, with a badge for unread messages
    Ptr<EventData> eventData;  // the chosen event

private:
    struct Fight {  // where the player was before a fight, also before one of other players
        Ptr<EventData> event;
        PanelMenuNodeSelect::Place place;
    };
    static std::optional<Fight>& Fought();

    void Resume();
    Routine DelayedEnterAsked();

    // the list: PanelMenuEvents_List.cpp
    std::vector<std::string> LoadNav(const List<EventData>& events);

    // events that only players near a certain place may enter: PanelMenuEvents_Place.cpp
    Routine DelayedCheckPlace(Ptr<EventData> event);

    // from the card to the map: PanelMenuEvents_Entry.cpp
    void SelectEvent(Ptr<EventData> event);
    void SelectEpisode(int difficulty);
    void EnterAnew(int difficulty);
    void Confirm(const char* tag, std::string title, std::string body, std::function<void()> then);
    void OnEventsTimerCompleted();  // called when the chosen event has ended

    // the map, and what a fight has changed there: PanelMenuEvents_Map.cpp
    PanelMenuNodeSelect::Place CurrentPlace() const;
    // The player now stands at another place, or has completed the difficulty: by a won fight, or by other members.
    bool HasWon() const;
    bool EndsWithOthers();
    void OnNodeSelect(int node, int fight);
    Routine DelayedEventsProgress();
    Routine WatchEvent();

    // events that a group of players fights together: PanelMenuEvents_Together.cpp
    void InitializeGroup();
    void ShowGroup();
    void ShowPlayersAt(int node);
    void OnGroupChanged(EventData& event);
    Routine DelayedFollowGroup();

    EventsSubNavigationInfo _navButtonList;
    std::string _selectedCategory;
    std::int64_t _cameAt = 0;  // when the player opened this page, by the game's clock
    std::string _asked;        // league id of the event that the player asked for. Its card stands first.
    std::vector<Ref<PanelMenuEventsObject>> eventObjects;
};
