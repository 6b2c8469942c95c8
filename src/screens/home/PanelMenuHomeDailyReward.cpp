#include "screens/home/PanelMenuHomeDailyReward.h"

#include "integrations/daily/QV_DailyReward.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/items/ItemLook.h"

LAYOUT_CLASS(PanelMenuHomeDailyReward);

void PanelMenuHomeDailyReward::EnableRewards() {
    Object().SetActive(PanelPopupDailyRewards::Calendar());
    RestartRoutine("DelayedUpdateDailyRewards", DelayedUpdateDailyRewards());
}

Routine PanelMenuHomeDailyReward::DelayedUpdateDailyRewards() {
    for (;; co_await Seconds(1)) {
        QV_DailyReward::Instance().Update();
        QV_DailyRewardManager* calendar = PanelPopupDailyRewards::Calendar();
        if (!calendar) continue;
        int last = int(calendar->RewardsList().size()) - 1;
        const RewardItem& next =
            calendar->RewardsList()[std::size_t(std::min(calendar->CurrentReward(), last))].RewardItem;
        spriteItem->SetSprite(ItemLook::GetIcon(next.m_ItemCategory, next.m_subType1, next.m_subType2));
        spriteItem->SetColor(ItemLook::GetIconColor(next.m_ItemCategory, next.m_subType1, next.m_subType2));
        objCollect->SetActive(calendar->CurrentRewardUnlocked());
        objTimer->SetActive(!calendar->CurrentRewardUnlocked());
        labelTimer->SetText(ItemLook::GetTimer(calendar->ResetsInSeconds()));
    }
}

void PanelMenuHomeDailyReward::OnButton_DailyRewards() { PanelPopupDailyRewards::Open(); }
