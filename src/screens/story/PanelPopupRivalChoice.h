#pragma once
#include <vector>

#include "characters/SquadInfo.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// One of the robots that offer themselves as the season's rival, and what there is to win from it.
class PanelPopupRivalChoiceObject : public engine::UIView {
public:
    void Init(int i, const SquadInfo& rival, Callback<int> select, bool max);
    void MakeMain();  // Return takes this one
    HANDLER(OnButton_Select);

protected:
    WIDGET(SceneObject, buttonRival);  // the robot's card
    WIDGET(UILabel, labelNick);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UILabel, labelOr);
    WIDGET(UISprite, buttonSelect);
    WIDGET(UILabel, labelSelect);

private:
    int _index = 0;
    Callback<int> _callbackSelect;
};

// Who shall it be? Asked once, when a season begins.
class PanelPopupRivalChoice : public PopUpBase {
public:
    static bool Offer(Callback<> chosen);  // false: there is nothing to choose
    void ShowPopup(const std::vector<SquadInfo>& info);
    void OnSelectRival(int index);

protected:
    WIDGET(UILabel, labelSeason);
    WIDGET(UIGrid, gridRivals);
};
