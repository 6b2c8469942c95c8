#pragma once
#include "economy/ItemInfo.h"
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

class PanelMenuItemObject;

// What the player has just been given: a title, a word about it, and the things themselves.
class PanelPopupItemReward : public PopUpBase {
public:
    void ShowPopup(const std::string& title, const std::string& info, const std::vector<ItemInfo>& items);

    // Shows the rewards that the model has given and kept for telling. Called once, when the program starts.
    static void ShowCachedRewards();

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIGrid, gridItems);
};
