#pragma once
#include "ui/PopUpBase.h"

class NodeFight;
enum class eArenaType : int;
enum class eMatchType : int;

// How a fight is fought, where it is not a plain one.
class PanelPopupNodeChoiceMatch : public engine::UIView {
public:
    void ShowMatch(eMatchType match, eArenaType arena);

protected:
    WIDGET(SceneObject, objBadge);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
};

// Two fights, of which the player takes one: who waits there, and what each of them gives.
class PanelPopupNodeChoice : public PopUpBase {
public:
    static void Ask(const NodeFight& n1, const NodeFight& n2, Callback<int> chosen);  // 0 or 1
    void ShowPopup(const NodeFight& n1, const NodeFight& n2);

private:
    WIDGET(UIGrid, gridLeft);
    WIDGET(UIGrid, gridRight);
    WIDGET(UIGrid, gridRewardsLeft);
    WIDGET(UIGrid, gridRewardsRight);
    WIDGETS(PanelPopupNodeChoiceMatch, matches);

    static void ShowOpponents(const NodeFight& fight, UIGrid& cards);
};
