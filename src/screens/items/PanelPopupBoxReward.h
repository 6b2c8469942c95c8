#pragma once
#include "screens/items/PanelPopupItemReward.h"

struct CachedReward;

// Shows the boxes that the player has won. After a press they open one by one, and then all their contents appear.
class PanelPopupBoxReward : public PanelPopupItemReward {
public:
    static void Show(const CachedReward& reward, const PopupCallback& callback);

private:
    void Continue() override;
    bool HasMore() const override { return !_rewards.empty() || PanelPopupItemReward::HasMore(); }
    void ForceLoadItems() override;

    Routine DelayedRevealItems();
    void ShowContents();
    std::vector<ItemInfo> _rewards;  // contents of boxes that are still closed
    bool _opening = false;
};
