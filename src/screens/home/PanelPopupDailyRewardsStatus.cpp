#include "screens/home/PanelPopupDailyRewardsStatus.h"

#include "config/Localization.h"
#include "economy/ItemCategory.h"
#include "economy/ItemInfo.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelPopupDailyRewardsStatus);

bool PanelPopupDailyRewardsStatus::Open(const ItemInfo& info, int day, bool claimed, bool missed,
                                        std::int64_t secondsLeft) {
    if (info.Item == eItemCategory::NONE || !PopupManager::Instance) return false;
    PopupManager::Open<PanelPopupDailyRewardsStatus>().ShowPopup(info, day, claimed, missed, secondsLeft);
    return true;
}

void PanelPopupDailyRewardsStatus::ShowPopup(const ItemInfo& info, int day, bool claimed, bool missed,
                                             std::int64_t secondsLeft) {
    labelTitle->SetText(Localize("k_DAILY_REWARDS_DAY", day));
    labelInfo->SetKey(claimed  ? "k_REWARD_INFO_COLLECTED"
                      : missed ? "k_REWARD_INFO_MISSED"
                               : "k_REWARD_INFO_AVAILABLE");
    std::string when = secondsLeft > 0 ? Localize("k_AVAILABLE_IN") + " " + QVAsyncTimer::FormattedTime(secondsLeft)
                                       : Localize("k_DAILY_REWARDS_AVAILABLE_NOW");
    labelStatus->SetText(claimed  ? ToUpper(Localize("k_INBOX_CLAIMED_TEXT"))
                         : missed ? ToUpper(Localize("k_REWARD_MISS_TITLE"))
                                  : when);
    labelStatus->SetColor(claimed ? colorClaimed : missed ? colorMissed : colorAvailable);
    auto& item = Layout::Make<PanelMenuItemObject>(*objItem);
    item.InitItem(false);
    item.EnableItem(info);  // a press explains it
}
