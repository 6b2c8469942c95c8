#include "screens/home/PanelMenuHomeDailyReward.h"

#include <algorithm>

#include "integrations/daily/QV_DailyReward.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/items/ItemLook.h"

LAYOUT_CLASS(PanelMenuHomeDailyReward);

void PanelMenuHomeDailyReward::EnableRewards() {
    Object().SetActive(!QV_DailyReward::Instance().Running().empty());
    RestartRoutine("DelayedUpdateBothDailyRewards", DelayedUpdateBothDailyRewards());
}

void PanelMenuHomeDailyReward::UpdateReward(const QV_DailyRewardManager& calendar) {
    int last = int(calendar.RewardsList().size()) - 1;
    const RewardItem& next = calendar.RewardsList()[std::size_t(std::min(calendar.CurrentReward(), last))].RewardItem;
    std::string portrait = ItemLook::GetPortrait(ItemInfo(next));
    SetActive(textureCharacter, !portrait.empty());
    SetActive(spriteItem, portrait.empty());
    if (!portrait.empty()) textureCharacter->SetPicture(portrait);
    spriteItem->SetSprite(ItemLook::GetIcon(ItemInfo(next)));
    spriteItem->SetColor(ItemLook::GetIconColor(ItemInfo(next)));
    objCollect->SetActive(calendar.CurrentRewardUnlocked());
    objTimer->SetActive(!calendar.CurrentRewardUnlocked());
    labelTimer->SetText(ItemLook::GetTimer(calendar.ResetsInSeconds()));
}

// The calendars in turn, and not when the cases beside them change.
Routine PanelMenuHomeDailyReward::DelayedUpdateBothDailyRewards() {
    TweenScale::Begin(&widgetReward->Object(), 0, 1);
    for (std::size_t shown = 0;; ++shown) {
        for (float time = shown == 0 ? -2 : 0; time < TIME_CYCLE; ++time) {
            QV_DailyReward::Instance().Update();
            auto calendars = QV_DailyReward::Instance().Running();
            if (!calendars.empty()) UpdateReward(*calendars[shown % calendars.size()]);
            co_await Seconds(1);
        }
        if (QV_DailyReward::Instance().Running().size() < 2) continue;
        TweenScale::Begin(&widgetReward->Object(), TIME_SCALE / 2, {0, 1, 1});
        co_await Seconds(TIME_SCALE / 2);
        TweenScale::Begin(&widgetReward->Object(), TIME_SCALE / 2, 1);
    }
}

void PanelMenuHomeDailyReward::OnButton_DailyRewards() { PanelPopupDailyRewards::Open(); }
