#pragma once
#include "engine/widgets/Widgets.h"

class PanelMenuNodeSelect;

// Moves defenders on the alliance's own map: two places that are pressed one after the other change their robots, and
// one of the player's own goes where he is sent. One member at a time may do it, from his first press until he saves.
class WarPlacement : public engine::UIView {
public:
    void Begin(PanelMenuNodeSelect& map);
    void End();
    void ShowMembers();  // whose robots stand there, and why these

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
    int nodeIndexForPlacementSwap = -1;    // whose robot will move
    bool isUnsaved = false;                // somebody has moved
    bool isWaiting = false;                // for the lock
    int teamObjectIndexForPlacement = -1;  // or which of the player's own
};
