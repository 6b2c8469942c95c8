#pragma once
#include "ui/PopUpBase.h"

class Reward;

// The rewards of a season or of the whole tour: for reaching its end, and for completing every map node.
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

// The rewards of a tour (an additional story) besides those of its fights.
class PanelPopupSeasonRewards : public PopUpBase {
public:
    static void Open(int storyIndex);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIScrollView, panelScroll);
    WIDGET(UIGrid, tableRewards);
};
