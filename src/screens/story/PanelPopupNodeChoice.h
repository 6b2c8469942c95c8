#pragma once
#include "ui/PopUpBase.h"

class EpisodeNode;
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

// Two fights, of which the player takes one: who waits there, whom he may send, and what each of them gives.
class PanelPopupNodeChoice : public PopUpBase {
public:
    static void Ask(const EpisodeNode& node, Callback<int> chosen);  // 0 or 1; its fights are prepared
    void ShowPopup(const EpisodeNode& node);

private:
    WIDGET(UIGrid, gridLeft);
    WIDGET(UIGrid, gridRight);
    WIDGET(UIGrid, gridRewardsLeft);
    WIDGET(UIGrid, gridRewardsRight);
    WIDGETS(PanelPopupNodeChoiceMatch, matches);
    WIDGETS(UILabel, labelRules);

    static void ShowOpponents(const NodeFight& fight, UIGrid& cards);
};
