#include "screens/versus/PanelMenuVersusSeasonObject.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "online/records/QV_League.h"
#include "player/items/RwdData.h"
#include "progression/events/EventData.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/UIEvent.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuVersusEvents.h"

LAYOUT_CLASS(PanelMenuVersusSeasonObject);

void PanelMenuVersusSeasonObject::EnableSeason(Ptr<EventData> data) {
    _data = std::move(data);
    shownMilestone = -1;
    Object().SetActive(bool(_data));
    if (!_data) return;
    labelName->SetText(_data->league->name);
    ShowScore(std::max(0.0, _data->Score()));
    RestartRoutine("DelayedUpdateSeason", DelayedUpdateSeason());
}

// The bar only leads from the milestone that the player has reached to the next one, so that the points of a single
// fight are visible on it.
void PanelMenuVersusSeasonObject::ShowScore(double score) {
    labelRespect->SetText(FormatText("{0:n0}", std::floor(score)));
    const List<RwdData>& milestones = _data->progressRewards();
    auto next = std::ranges::find_if(milestones, [=](auto& reward) { return reward->Limit() > score; });
    bool isAll = next == milestones.end();
    // Hidden if there are no milestones, because a full bar would look as if there had been prizes.
    SetActive(barMilestone, !milestones.empty());
    const double from = next == milestones.begin() ? 0 : (*std::prev(next))->Limit();
    barMilestone->SetValue(isAll ? 1 : float((score - from) / std::max((*next)->Limit() - from, 1.0)));
    auto rank = int(_data->Place());
    std::string place = Localize(rank > 0             ? "k_UI_EVENT_RANK"
                                 : milestones.empty() ? "k_UI_EVENT_NO_RANK"
                                                      : "k_VS_STAT_NEXT_MILESTONE_COMPLETE",
                                 rank);
    labelMilestone->SetText(isAll ? place : FormatText("{0:n0}", (*next)->Limit()));
    if (int index = int(next - milestones.begin()); std::exchange(shownMilestone, index) != index)
        PanelMenuItemObject::ShowSmallRewards(*gridReward, isAll ? std::vector<RewardItem>() : (*next)->rewards);
}

Routine PanelMenuVersusSeasonObject::DelayedTally(double from, double to) {
    if (to == from) co_return;
    const CountingSound sound;
    for (int step = 1; step <= 60; ++step) {
        const int before = shownMilestone;
        ShowScore(std::lerp(from, to, double(step) / 60));
        if (shownMilestone != before) {
            labelMilestone->transform().SetLocalScale({1.25f, 1.25f, 1});
            engine::TweenScale::Begin(&labelMilestone->Object(), 0.125f, 1);
        }
        co_await NextFrame();
    }
}

Routine PanelMenuVersusSeasonObject::DelayedUpdateSeason() {
    for (; _data->Status() == QV_LeagueStatus::Started; co_await Seconds(0.5f))
        labelTimer->SetText(UIEvent::TimeLine(*_data));
    labelTimer->SetText(Localize("k_EVENT_ENDED"));  // the page may stay open after the end
    OnSeasonOver();
}

void PanelMenuVersusSeasonObject::OnSeasonOver() { PanelMenuVersusEvents::OnVersusEventRefreshEvent(true); }

void PanelMenuVersusSeasonObject::OnButton_SeasonRewards() { PanelMenuVersusEvents::OnVersusEventRewardsEvent(_data); }
void PanelMenuVersusSeasonObject::OnButton_SeasonLeaderboard() {
    PanelMenuVersusEvents::OnVersusEventLeaderboardEvent(_data);
}
