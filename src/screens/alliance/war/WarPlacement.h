#pragma once
#include "engine/widgets/Widgets.h"

class PanelMenuNodeSelect;

// Moves the defenders on the alliance's own map. If the player presses two places, their robots change places. He can
// also send one of his own robots to a place. Only one member at a time can edit the map, from his first press until he
// saves.
class WarPlacement : public engine::UIView {
public:
    void Begin(PanelMenuNodeSelect& map);
    void End();
    void ShowMembers();  // shows whose robots stand at the places, and why

    HANDLER(OnButton_EditWarTeam);

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelEditWarTeam);
    WIDGET(UILabel, labelEditTimeRemaining);

    void OnSelectPlacementNode(int node);
    void OnSelectTeam(int slot);
    void GetEditAccessLock(int node, int slot);
    void TellThatHeWaits();
    void OnGetEditAccess(bool success);
    void Pick(int node, int slot);
    void Save();
    void ShowButton(const char* key) { labelEditWarTeam->SetKey(key); }
    Routine DelayedUpdateEditTimeRemaining();

    Ref<PanelMenuNodeSelect> _map;
    int nodeIndexForPlacementSwap = -1;    // the place whose robot will be moved
    bool isUnsaved = false;                // a robot was moved since the last save
    bool isWaiting = false;                // the player waits for the lock
    int teamObjectIndexForPlacement = -1;  // or the index of one of the player's own robots
};
