#pragma once
#include "engine/widgets/Widgets.h"
#include "progression/versus/VersusOpponents.h"
#include "progression/versus/VersusSearch.h"
#include "screens/hub/ModeHub.h"
#include "screens/menu/TabBar.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/squad/RobotPlate.h"
#include "screens/versus/PanelMenuVersusMatch.h"
#include "screens/versus/PanelMenuVersusProgress.h"
#include "screens/versus/PanelMenuVersusRivals.h"
#include "ui/events/PanelMenuVersusEvents.h"

class PanelMenuVersusModeObject;

// The versus screen, where the player fights against teams of other players.
class PanelMenuVersus : public ModeHub, public PanelMenuVersusEvents {
public:
    MEMBER_ENUM(eVersusState, NONE = -2, LOCKED, MODES, RIVALS, MATCH, PROGRESS, SELECT_NODE)
    eVersusState State() const { return eVersusState(Page()); }

private:
    WIDGET(SceneObject, objModes);
    WIDGET(UIWidget, widgetBelowTabs);
    WIDGET(UIScrollView, scrollModes);
    WIDGET(UIGrid, gridModes);
    WIDGET(PanelMenuVersusSeasonObject, objSeason);
    WIDGET(RobotPlate, plate);
    WIDGET(PanelMenuVersusRivals, panelRivals);
    WIDGET(PanelMenuNodeSelect, panelNodes);  // the rival's defence team, as a map
    WIDGET(PanelMenuVersusMatch, panelMatch);
    WIDGET(PanelMenuVersusProgress, panelProgress);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    void Go(eVersusState state);
    void AddPages();
    void AskWhetherToLeaveMatch();
    void LoadModes();
    static List<EventData> EventsOf(bool completed);

    void SelectMode(Ptr<EventData> event);
    void SignUp(Ptr<EventData> event);
    void PayEntry(Ptr<EventData> event);
    void Enter(Ptr<EventData> event);
    // If the event, or the time to answer a challenge, has ended, tells the player and returns false.
    bool IsOpen();
    Routine WatchMatch();
    bool HasFollowedChallenge();
    Routine BeginChallenge();
    static void LeaveChallenge();
    void ShowTeam();
    void FindMatch(bool again);
    void OfferRepair(const VersusOpponents::Robots& squad);
    Routine DelayedSearch(bool isDeathSquad, Callback<> found);
    void PayMatch(bool again);
    void Meet(bool again);
    void Accept();

    void AddRivalsPages();
    void SelectRivals();
    void EditDefense(int slot);
    void FindRival(const std::string& name);
    void TakeRevenge(const std::string& session);
    void AvengeDefeat();
    void GoBehindLineOf(VersusBout rivals);
    void BeginRun();
    void ReturnToMap();
    void ShowNodes();
    void OnNodeSelect(int node, int fight);
    static bool IsRivals();
    static bool HasFoughtRival();  // the last fight was against a rival who still has defenders to beat
    bool HasOpenedWay() const;
    Routine DelayedVersusProgressRivals();

    Routine DelayedVersusProgress();
    static Routine DelayedShowChallenge();
    static void SendSponsoredEvtProgress(const EventData& tagEvt);

    bool showsCompleted = false;
    VersusSearch search;
    std::vector<Ref<PanelMenuVersusModeObject>> modeObjects;
    TabBar tabs;
};
