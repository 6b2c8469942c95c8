#include "screens/home/PanelPopupDailyRewards.h"

#include <algorithm>

#include "config/Localization.h"
#include "economy/ItemInfo.h"
#include "engine/widgets/Layout.h"
#include "integrations/daily/QV_DailyReward.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuDailyRewardObject);
LAYOUT_CLASS(PanelDailyRewardGrid);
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

// ---- a calendar ----

void PanelDailyRewardGrid::EnableCalendar(const QV_DailyRewardManager& calendar) {
    constexpr int Week = 7;
    int last = int(calendar.RewardsList().size()) - 1;
    int first = std::min(calendar.CurrentReward(), last) / Week * Week;
    std::vector<int> days;
    for (int day = first; day <= std::min(first + Week - 1, last); ++day) days.push_back(day);
    if (days.back() < last) days.push_back(last);
    labelTitle->SetText(Localize(calendar.RewardTitle(), first / Week + 1, last / Week + 1));
    while (RewardObjects.size() < days.size()) {
        auto* tile = Layout::Create<PanelMenuDailyRewardObject>("03_UI_Assets/Prefabs/Menu/PanelMenuDailyRewardObject",
                                                                &Grid->Object());
        if (!tile) return;
        RewardObjects.push_back(tile);
    }
    for (std::size_t i = 0; i < days.size(); ++i) RewardObjects[i]->EnableReward(calendar, days[i]);
    Grid->Reposition();
}

// ---- all of them ----

void PanelPopupDailyRewards::Open() {
    if (QV_DailyReward::Instance().Running().empty() || !PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupDailyRewards>("PanelPopupDailyRewards", "", {});
    if (popup) popup->ShowPopup();
}

void PanelPopupDailyRewards::ShowPopup() {
    UISounds::Play("Popup");
    QV_DailyReward::Instance().Update();
    TitleLabel->SetText(Localize("k_DAILY_REWARDS_TITLE"));
    DescLabel->SetText(Localize("k_DAILY_REWARDS_DESC"));
    auto calendars = QV_DailyReward::Instance().Running();
    for (std::size_t i = 0; i < calendarObjects.size(); ++i) {
        SetActive(calendarObjects[i], i < calendars.size());
        if (i < calendars.size()) calendarObjects[i]->EnableCalendar(*calendars[i]);
    }
    gridCalendars->Reposition();
    bool waits = QV_DailyReward::Instance().CurrentRewardUnlocked();
    buttonClaim->SetActive(waits);
    buttonClose->SetActive(!waits);
    SetActive(TimeForNextReward, !waits);
}

void PanelPopupDailyRewards::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    RestartRoutine("UpdateTime", UpdateTime());
}

// All calendars' days end at the same time.
Routine PanelPopupDailyRewards::UpdateTime() {
    for (;; co_await Seconds(1)) {
        auto calendars = QV_DailyReward::Instance().Running();
        if (!calendars.empty())
            TimeForNextReward->SetText(
                Localize("k_DAILY_REWARDS_NEXT", ItemLook::GetTimer(calendars[0]->ResetsInSeconds())));
    }
}

void PanelPopupDailyRewards::OnButton_Claim() {
    ClosePopup(true);
    QV_DailyReward::Instance().ClaimRewards();
}
