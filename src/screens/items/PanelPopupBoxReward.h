#pragma once
#include "screens/items/PanelPopupItemReward.h"

struct CachedReward;

// Boxes that the player has won: at a press they open one after the other, and show what they held. Those of a page are
// all in sight, so nothing scrolls meanwhile, and each leaps in its turn, also beyond the twelfth. A further press
// opens them at once, however many there are.
class PanelPopupBoxReward : public PanelPopupItemReward {
public:
    static void Show(const CachedReward& reward, const PopupCallback& callback);

private:
    void Continue() override;
    bool HasMore() const override { return !_rewards.empty() || PanelPopupItemReward::HasMore(); }
    void ForceLoadItems() override;

    Routine DelayedRevealItems();
    void ShowContents();
    std::vector<ItemInfo> _rewards;  // still in the boxes
    bool _opening = false;
};
