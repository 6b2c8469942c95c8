#include "screens/home/PanelMenuHomeDailyReward.h"

#include <algorithm>
#include <tuple>

#include "core/NextSecond.h"
#include "progression/daily/QV_DailyReward.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/home/PanelMenuHomeCards.h"
#include "screens/home/PanelPopupDailyRewards.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/RobotHead.h"

LAYOUT_CLASS(PanelMenuHomeDailyReward);

// The calendars whose rewards can be claimed now. If there are none, only the one that is ready first, because two
// alternating countdowns would look like one that jumps.
static std::vector<Ptr<QV_DailyRewardManager>> Giving() {
    auto calendars = QV_DailyReward::Instance().Running();
    std::erase_if(calendars, [](const auto& calendar) { return !calendar->NextReward(); });
    auto waits = [](const auto& calendar) { return !calendar->CurrentRewardUnlocked(); };
    if (!std::ranges::all_of(calendars, waits)) std::erase_if(calendars, waits);
    else if (calendars.size() > 1)
        calendars = {
            *std::ranges::min_element(calendars, {}, [](const auto& calendar) { return calendar->ResetsInSeconds(); })};
    return calendars;
}

static bool ShowOneFace(const std::vector<Ptr<QV_DailyRewardManager>>& calendars) {
    auto differ = [](const auto& one, const auto& next) {
        const ItemInfo a(*one->NextReward()), b(*next->NextReward());
        return std::tie(a.Item, a.Subtype1, a.Subtype2) != std::tie(b.Item, b.Subtype1, b.Subtype2);
    };
    return std::ranges::adjacent_find(calendars, differ) == calendars.end();
}

void PanelMenuHomeDailyReward::EnableRewards() {
    Object().SetActive(!Giving().empty());
    RestartRoutine("DelayedUpdateBothDailyRewards", DelayedUpdateBothDailyRewards());
}

void PanelMenuHomeDailyReward::UpdateReward(const QV_DailyRewardManager& calendar) {
    const ItemInfo info(*calendar.NextReward());
    ItemLook::Show(info, *spriteItem, *spriteMark, *textureCharacter);
    auto robot = info.IsRobot() ? CharMasterCollection::Instance().GetCharacter(eCharacterNames(info.Subtype1),
                                                                                eRarity(info.Subtype2))
                                : Ptr<CharacterDetails>();
    RobotHead::ShowStars(robot ? robot->GetCharacterStars() : 0, *gridStars, spriteStars);
    gridStars->Object().SetActive(bool(robot));
    objCollect->SetActive(calendar.CurrentRewardUnlocked());
    objTimer->SetActive(!calendar.CurrentRewardUnlocked());
    labelTimer->SetText(ItemLook::GetTimer(calendar.ResetsInSeconds()));
}

// At the beginning, the first calendar stays two seconds longer, so as not to change together with the loot cases.
Routine PanelMenuHomeDailyReward::DelayedUpdateBothDailyRewards() {
    TweenAlpha::Begin(&widgetReward->Object(), 0, 1);
    for (std::size_t shown = 0;; ++shown) {
        for (float time = shown == 0 ? -2 : 0; time < TIME_CYCLE; ++time) {
            QV_DailyReward::Instance().Update();
            auto calendars = Giving();
            if (calendars.empty()) {
                LeaveRow(Object());
                co_return;
            }
            UpdateReward(*calendars[shown % calendars.size()]);
            co_await NextSecond();
        }
        if (ShowOneFace(Giving())) continue;
        TweenAlpha::Begin(&widgetReward->Object(), TIME_FADE, 0);
        co_await Seconds(TIME_FADE);
        TweenAlpha::Begin(&widgetReward->Object(), TIME_FADE, 1);
    }
}

void PanelMenuHomeDailyReward::OnButton_DailyRewards() { PanelPopupDailyRewards::Open(); }
