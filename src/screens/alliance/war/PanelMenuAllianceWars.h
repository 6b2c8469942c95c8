#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/war/PanelMenuAllianceSelectDefense.h"
#include "screens/alliance/war/PanelMenuAllianceWarEventObject.h"
#include "screens/alliance/war/WarPlacement.h"
#include "screens/hub/ModeHub.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"

class AllianceWarManager;
class PanelMenuAllianceWarHistoryObject;

// The alliance's wars: how the one that runs stands, whom the player sends to defend, and both maps.
class PanelMenuAllianceWars : public ModeHub {
public:
    // Enlisting and the wait for a rival have no pages of their own: the war's card says how far it is. With whom he
    // attacks the player chooses at each place, as on all maps: three robots, so that nobody takes the whole map alone.
    MEMBER_ENUM(eAllianceWarUIState, NONE = -2, HOME = 0, DEFENSE_TEAM, SELECT_NODE)
    eAllianceWarUIState State() const { return eAllianceWarUIState(Page()); }
    void ForgetFight() override;
    Event<bool> OnToggleTabs;  // it needs the whole screen, or no longer does

private:
    std::string seenClan;  // whose war was shown last
    WIDGET(SceneObject, panelEvents);
    WIDGET(PanelMenuAllianceWarEventObject, warObject);
    WIDGET(SceneObject, objEmpty);  // no war yet
    WIDGET(UILabel, labelEmpty);    // when the next one begins
    WIDGET(UIGrid, gridRewards);    // of a victory
    WIDGET(UIScrollView, scrollHistory);
    WIDGET(UIGrid, gridHistory);
    WIDGET(SceneObject, objNoHistory);
    WIDGET(PanelMenuAllianceSelectDefense, panelSelectDefense);
    WIDGET(PanelMenuNodeSelect, panelNodes);
    WIDGET(WarPlacement, panelPlacement);
    WIDGET(SceneObject, objScore);  // on the rival's map
    WIDGET(UILabel, labelScore);
    WIDGET(UILabel, labelTimer);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    static AllianceWarManager& War();
    void AddPages();
    void Go(eAllianceWarUIState state);
    eAllianceWarUIState StateNow() const;  // what the war allows of where the player was
    void GoOn();                           // there
    void TellIfAttackBegins() const;
    Routine DelayedLook();
    void Refresh();
    void ShowNow();
    void LoadEvents();
    void LoadHistory();
    static void ShowRewards();

    void SelectEvent();
    void Enlist(bool takesPart);
    void Withdraw();
    void EditDefense(int slot);

    // the rival's map: PanelMenuAllianceWars_Map.cpp
    static int& FoughtNode();  // below 0: the player comes from no fight
    bool HasWon() const;
    void ShowNodes();
    void HideNodes();
    void ShowFighters();
    void AskForNode(int node, Callback<bool> answer);
    void OnNodeSelect(int node, int fight);
    Routine DelayedUpdateScore();
    Routine DelayedEventsProgress();

    bool isRivalsMap = false;  // or the alliance's own
    std::vector<Ref<PanelMenuAllianceWarHistoryObject>> historyObjects;
};
