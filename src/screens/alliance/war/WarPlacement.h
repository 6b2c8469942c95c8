#pragma once
#include "engine/widgets/Widgets.h"

class PanelMenuNodeSelect;

// Moves the defenders on the alliance's own map. Only one member at a time can edit the map.
class WarPlacement : public engine::UIView {
public:
    void Begin(PanelMenuNodeSelect& map);
    void End();
    void ShowMembers();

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
    int nodeIndexForPlacementSwap = -1;  // the map node whose robot will be moved; -1: none
    bool isUnsaved = false;              // a robot was moved since the last save
    bool isWaiting = false;              // the service hasn't answered yet whether the player may edit the map
    // Position of the player's own robot that will be sent to a map node; -1: none.
    int teamObjectIndexForPlacement = -1;
};
