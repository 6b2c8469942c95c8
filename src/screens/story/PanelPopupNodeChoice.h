#pragma once
#include "ui/PopUpBase.h"

class EpisodeNode;
class NodeFight;
enum class eArenaType : int;
enum class eMatchType : int;

// The special rule of a fight, if it has one.
class PanelPopupNodeChoiceMatch : public engine::UIView {
public:
    void ShowMatch(eMatchType match, eArenaType arena);

protected:
    WIDGET(SceneObject, objBadge);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelInfo);
};

// Lets the player choose one of two fights.
class PanelPopupNodeChoice : public PopUpBase {
public:
    // Asks which of the two fights at this map node the player wants. `chosen` gets 0 or 1. Both fights must be
    // prepared before.
    static void Ask(const EpisodeNode& node, Callback<int> chosen);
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
