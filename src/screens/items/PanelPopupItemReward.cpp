#include "screens/items/PanelPopupItemReward.h"

#include "economy/RewardAnalyser.h"
#include "economy/RewardItem.h"
#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelPopupItemReward);

void PanelPopupItemReward::ShowPopup(const std::string& title, const std::string& info,
                                     const std::vector<ItemInfo>& items) {
    labelTitle->SetText(title);
    labelInfo->SetText(info);
    for (const ItemInfo& item : items) {
        auto* tile =
            Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemObject", &gridItems->Object());
        if (!tile) continue;
        tile->InitItem(false);
        tile->EnableItem(item);
    }
    gridItems->Reposition();
}

void PanelPopupItemReward::ShowCachedRewards() {
    RewardAnalyser::OnShowCachedReward.Add([](const CachedReward& reward, const PopupCallback& callback) {
        if (!PopupManager::Instance) return;
        auto close = [callback](const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
            PopupManager::Instance->DeactivatePopup(popup);
            callback(tag, button, popup);
        };
        auto* popup =
            PopupManager::Instance->ActivatePopUp<PanelPopupItemReward>("PanelPopupItemReward", "Reward", close);
        std::vector<ItemInfo> items(reward.Rewards.begin(), reward.Rewards.end());
        if (popup) popup->ShowPopup(reward.Title, reward.Info, items);
    });
}
