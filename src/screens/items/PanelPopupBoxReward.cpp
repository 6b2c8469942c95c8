#include "screens/items/PanelPopupBoxReward.h"

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "player/items/RewardAnalyser.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupBoxReward);

[[maybe_unused]] static const bool shows = (RewardAnalyser::OnShowCachedReward.Add([](const CachedReward& reward,
                                                                                      const PopupCallback& callback) {
    if (!reward.Boxes.empty()) return PanelPopupBoxReward::Show(reward, callback);
    PopupManager::Open<PanelPopupItemReward>(callback, "Reward").ShowPopup(reward.Title, reward.Info, reward.Rewards);
}),
                                            true);

void PanelPopupBoxReward::Show(const CachedReward& reward, const PopupCallback& callback) {
    auto& popup = PopupManager::Open<PanelPopupBoxReward>(callback, "Reward");
    popup._sorts = false;
    popup._rewards = std::vector<ItemInfo>(reward.Rewards.begin(), reward.Rewards.end());
    popup.ShowPopup(reward.Title, reward.Info, std::vector<ItemInfo>(reward.Boxes.begin(), reward.Boxes.end()));
}

void PanelPopupBoxReward::Continue() {
    if (_rewards.empty()) return PanelPopupItemReward::Continue();
    _stage = eStage::REVEAL;
    _opening = true;
    RestartRoutine("DelayedRevealItems", DelayedRevealItems());
}

Routine PanelPopupBoxReward::DelayedRevealItems() {
    if (buttonContinue) buttonContinue->SetActive(false);
    for (auto& box : itemObjects) {
        if (!box || !box->Object().IsActive()) continue;
        UISounds::Play("Upgrade_Level");
        if (vfxClaim) vfxClaim->PlayParticle(box->transform().Position());
        TweenScale::Begin(&box->Object(), 0.15f, 1.35f);
        TweenAlpha::Begin(&box->Object(), 0.15f, 0);
        co_await RealSeconds(0.15);
    }
    ShowContents();
    Reveal();
}

void PanelPopupBoxReward::ShowContents() {
    _items = std::move(_rewards);
    _rewards.clear();
    LoadPage();
}

void PanelPopupBoxReward::ForceLoadItems() {
    if (_opening && !_rewards.empty()) ShowContents();
    PanelPopupItemReward::ForceLoadItems();
    for (auto& box : itemObjects)
        if (box && !_opening) box->TellNamePointed();
    SceneObject* text = buttonContinue ? buttonContinue->FindChild("_text") : nullptr;
    if (text) text->Get<UILabel>()->SetText(Localize(_opening ? "k_BUTTON_CONTINUE" : "k_LOOT_OPEN"));
}
