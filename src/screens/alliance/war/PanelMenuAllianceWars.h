#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/war/PanelMenuAllianceSelectDefense.h"
#include "screens/alliance/war/PanelMenuAllianceWarEventObject.h"
#include "screens/alliance/war/WarPlacement.h"
#include "screens/hub/ModeHub.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"

class AllianceWarManager;
class PanelMenuAllianceWarHistoryObject;

// The alliance's wars: the current war, the player's defenders, and the maps of both alliances.
class PanelMenuAllianceWars : public ModeHub {
public:
    // Signing up and waiting for a rival have no pages of their own.
    MEMBER_ENUM(eAllianceWarUIState, NONE = -2, HOME = 0, DEFENSE_TEAM, SELECT_NODE)
    eAllianceWarUIState State() const { return eAllianceWarUIState(Page()); }
    void ForgetFight() override;
    Event<bool> OnToggleTabs;  // false: hides the tabs, because the page needs the whole screen

private:
    std::string seenClan;  // the alliance whose war was shown last
    WIDGET(SceneObject, panelEvents);
    WIDGET(PanelMenuAllianceWarEventObject, warObject);
    WIDGET(SceneObject, objEmpty);
    WIDGET(UILabel, labelEmpty);  // when the next war begins
    WIDGET(UIGrid, gridRewards);  // prize for a victory
    WIDGET(UIScrollView, scrollHistory);
    WIDGET(UIGrid, gridHistory);
    WIDGET(SceneObject, objNoHistory);
    WIDGET(PanelMenuAllianceSelectDefense, panelSelectDefense);
    WIDGET(PanelMenuNodeSelect, panelNodes);
    WIDGET(WarPlacement, panelPlacement);
    WIDGET(SceneObject, objScore);  // shown on the rival's map
    WIDGET(UILabel, labelScore);
    WIDGET(UILabel, labelTimer);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;

    static AllianceWarManager& War();
    void AddPages();
    void Go(eAllianceWarUIState state);
    eAllianceWarUIState StateNow() const;
    void GoOn();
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

    // Index of the map node where the player fought last, on the rival's map; below 0: no fight to report.
    static int& FoughtNode();
    bool HasWon() const;
    void ShowNodes();
    void HideNodes();
    void ShowFighters();
    void AskForNode(int node, Callback<bool> answer);
    void OnNodeSelect(int node, int fight);
    Routine DelayedUpdateScore();
    Routine DelayedEventsProgress();

    bool isRivalsMap = false;
    std::vector<Ref<PanelMenuAllianceWarHistoryObject>> historyObjects;
};
