#pragma once
#include "screens/items/PanelPopupItemReward.h"

struct CachedReward;

// Boxes that the player has won. At a press they open one after the other and show their contents.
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
