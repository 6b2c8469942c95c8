#include "screens/home/PanelPopupDailyRewardsClaim.h"

#include <algorithm>

#include "config/Localization.h"
#include "economy/ItemInfo.h"
#include "engine/widgets/Layout.h"
#include "integrations/adverts/Adverts.h"
#include "integrations/daily/QV_DailyReward.h"
#include "screens/films/FilmReward.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/items/PanelMenuItemObject.h"

LAYOUT_CLASS(PanelPopupDailyRewardsClaim);
LAYOUT_CLASS(PanelPopupDailyRewardsClaimObject);

static const QV_RawRewardData& Today(const QV_DailyRewardManager& calendar) {
    return calendar.RewardsList()[std::size_t(calendar.CurrentReward())];
}

void PanelPopupDailyRewardsClaimObject::EnableReward(const QV_DailyRewardManager& calendar) {
    int week = calendar.CurrentReward() / 7 + 1, weeks = (int(calendar.RewardsList().size()) + 6) / 7;
    labelTitle->SetText(Localize(calendar.RewardTitle(), week, weeks));
    auto& tile = Layout::Make<PanelMenuItemObject>(*objItem);
    tile.InitItem(false);
    tile.EnableItem(ItemInfo(Today(calendar).RewardItem));
    tile.TellName();
}

void PanelPopupDailyRewardsClaim::Open() {
    QV_DailyReward::Instance().Update();
    if (QV_DailyReward::Instance().Waiting().empty() || !PopupManager::Instance) return;
    auto& popup = PopupManager::Open<PanelPopupDailyRewardsClaim>();
    popup.InitRewards();
    popup.Filled();
}

void PanelPopupDailyRewardsClaim::InitRewards() {
    labelTitle->SetText(Localize("k_DAILY_REWARDS_TITLE"));
    auto waiting = QV_DailyReward::Instance().Waiting();
    for (const QV_DailyRewardManager* calendar : waiting)
        Layout::Make<PanelPopupDailyRewardsClaimObject>(*gridRewards).EnableReward(*calendar);
    gridRewards->Reposition();
    labelButton->SetKey(waiting.size() > 1 ? "k_DAILY_REWARDS_CLAIM_ALL" : "k_DAILY_REWARDS_CLAIM");
}

void PanelPopupDailyRewardsClaim::InitButtons() {
    bool isDoubler = std::ranges::all_of(QV_DailyReward::Instance().Waiting(),
                                         [](auto* calendar) { return Today(*calendar).isDoubler; });
    float times = isDoubler ? Adverts::Factor(Adverts::PLACEMENT_REWARD_DOUBLER) : 0;
    buttonAd->SetActive(times > 1);
    labelAd->SetText(times == 2 ? Localize("k_DAILY_REWARDS_TWICE") : FormatText("x{0:0.#}", times));
    gridButtons->Reposition();
}

void PanelPopupDailyRewardsClaim::OnButton_Claim() {
    ClosePopup(true);
    QV_DailyReward::Instance().ClaimRewards();
}

void PanelPopupDailyRewardsClaim::OnButton_Ad() {
    float times = Adverts::Factor(Adverts::PLACEMENT_REWARD_DOUBLER);
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_REWARD_DOUBLER,
                               {this, [this, times](bool seen) {
                                    if (!seen) return;
                                    ClosePopup(true);
                                    for (const RewardItem& reward : QV_DailyReward::Instance().ClaimRewards(times))
                                        FilmReward::OnGiven(reward, FilmReward::Kind::Doubled);
                                }});
}

void PanelPopupDailyRewardsClaim::OnButton_Calendar() {
    ClosePopup(true);
    PanelPopupDailyRewards::Open();
}
