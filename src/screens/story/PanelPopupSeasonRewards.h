#pragma once
#include "ui/PopUpBase.h"

class Reward;

// What a season gives, or the whole tour: for its end, and for having taken every node.
class PanelPopupSeasonRewardsObject : public engine::UIView {
public:
    void EnableRewards(const std::string& title, const Reward& rewardsComplete, bool claimed,
                       const Reward& rewardsCompleteFull, bool claimedFull);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridComplete);
    WIDGET(SceneObject, objClaimed);
    WIDGET(UIGrid, gridCompleteFull);
    WIDGET(SceneObject, objClaimedFull);
};

// What can be won on a tour beside its fights, and what the player has of it.
class PanelPopupSeasonRewards : public PopUpBase {
public:
    static void Open(int storyIndex);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelScroll);
    WIDGET(UIGrid, tableRewards);
};
