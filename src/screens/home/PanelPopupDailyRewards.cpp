#include "screens/home/PanelPopupDailyRewards.h"

#include "config/Localization.h"
#include "economy/ItemInfo.h"
#include "engine/widgets/Layout.h"
#include "integrations/daily/QV_DailyReward.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuDailyRewardObject);
LAYOUT_CLASS(PanelPopupDailyRewards);

// ---- a day ----

void PanelMenuDailyRewardObject::EnableReward(const QV_DailyRewardManager& calendar, int day) {
    if (!_item) {
        _item = Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemObject", objItem.Get());
        _item->InitItem(false);
    }
    bool claimed = calendar.Status(day) == RewardStatus::CLAIMED, next = day == calendar.CurrentReward();
    bool missed = day + 1 > calendar.CurrentReward() + calendar.DaysRemaining();  // too few days are left for it
    _item->EnableItem(ItemInfo(calendar.RewardsList()[std::size_t(day)].RewardItem));
    _item->SetInactive(claimed || missed);
    labelDay->SetText(Localize("k_DAILY_REWARDS_DAY", day + 1));
    SetActive(spriteHighlight, next && !missed);
    objClaimed->SetActive(claimed);
}

// ---- the calendar ----

QV_DailyRewardManager* PanelPopupDailyRewards::Calendar() {
    for (auto& calendar : QV_DailyReward::Instance().DailyRewardManager)
        if (calendar->HasStarted()) return calendar.get();
    return nullptr;
}

void PanelPopupDailyRewards::Open() {
    if (!Calendar() || !PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupDailyRewards>("PanelPopupDailyRewards", "", {});
    if (popup) popup->ShowPopup();
}

void PanelPopupDailyRewards::ShowPopup() {
    UISounds::Play("Popup");
    QV_DailyReward::Instance().Update();
    QV_DailyRewardManager& calendar = *Calendar();
    TitleLabel->SetText(Localize(calendar.RewardTitle()));
    DescLabel->SetText(Localize("k_DAILY_REWARDS_DESC"));
    for (int day = 0; day < int(calendar.RewardsList().size()); ++day) {
        auto* tile = Layout::Create<PanelMenuDailyRewardObject>("03_UI_Assets/Prefabs/Menu/PanelMenuDailyRewardObject",
                                                                &gridRewards->Object());
        if (!tile) return;
        tile->EnableReward(calendar, day);
    }
    gridRewards->Reposition();
    bool waits = QV_DailyReward::Instance().CurrentRewardUnlocked();
    buttonClaim->SetActive(waits);
    buttonClose->SetActive(!waits);
    SetActive(TimeForNextReward, !waits);
}

void PanelPopupDailyRewards::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    RestartRoutine("UpdateTime", UpdateTime());
}

Routine PanelPopupDailyRewards::UpdateTime() {
    for (;; co_await Seconds(1))
        if (auto* calendar = Calendar())
            TimeForNextReward->SetText(
                Localize("k_DAILY_REWARDS_NEXT", ItemLook::GetTimer(calendar->ResetsInSeconds())));
}

void PanelPopupDailyRewards::OnButton_Claim() {
    ClosePopup(true);
    QV_DailyReward::Instance().ClaimRewards();
}
