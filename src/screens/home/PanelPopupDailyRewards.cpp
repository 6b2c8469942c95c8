#include "screens/home/PanelPopupDailyRewards.h"

#include <algorithm>
#include <cstdint>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardAnalyser.h"
#include "progression/daily/QV_DailyReward.h"
#include "screens/films/FilmReward.h"
#include "screens/items/PanelMenuItemObject.h"
#include "shop/adverts/Adverts.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuPlayerEvents.h"

using Calendar = Ptr<const QV_DailyRewardManager>;

static bool IsClaimed(const QV_DailyRewardManager& calendar, int day) {
    return calendar.Status(day) == RewardStatus::CLAIMED;
}
// Whether the calendar will end before the player can reach this day.
static bool IsMissed(const QV_DailyRewardManager& calendar, int day) {
    return day + 1 > calendar.CurrentReward() + calendar.DaysRemaining();
}

class PanelPopupDailyRewardsStatus : public PopUpBase {
public:
    static bool Open(const ItemInfo& info, const Calendar& calendar, int day);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItem);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelStatus);
    VALUE(Color, colorClaimed, 0.4f, 1, 0.5f, 1);
    VALUE(Color, colorMissed, 1, 0.35f, 0.3f, 1);
    VALUE(Color, colorAvailable, 1, 0.77f, 0.2f, 1);

    void ShowPopup(const ItemInfo& info);
    void Appear() override;
    Routine ShowWhen();

    Calendar _calendar;
    int _day = 0;
};

LAYOUT_CLASS(PanelPopupDailyRewardsStatus);

bool PanelPopupDailyRewardsStatus::Open(const ItemInfo& info, const Calendar& calendar, int day) {
    if (info.Item == eItemCategory::NONE || !PopupManager::Instance) return false;
    auto& popup = PopupManager::Open<PanelPopupDailyRewardsStatus>();
    popup._calendar = calendar, popup._day = day;
    popup.ShowPopup(info);
    return true;
}

void PanelPopupDailyRewardsStatus::ShowPopup(const ItemInfo& info) {
    bool claimed = IsClaimed(*_calendar, _day), missed = IsMissed(*_calendar, _day);
    labelTitle->SetText(Localize("k_DAILY_REWARDS_DAY", _calendar->DayNumber(_day)));
    labelInfo->SetKey(claimed  ? "k_REWARD_INFO_COLLECTED"
                      : missed ? "k_REWARD_INFO_MISSED"
                               : "k_REWARD_INFO_AVAILABLE");
    if (claimed || missed)
        labelStatus->SetText(ToUpper(Localize(claimed ? "k_INBOX_CLAIMED_TEXT" : "k_REWARD_MISS_TITLE")));
    labelStatus->SetColor(claimed ? colorClaimed : missed ? colorMissed : colorAvailable);
    auto& item = Layout::Make<PanelMenuItemObject>(*objItem);
    item.InitItem(false);
    item.EnableItem(info);
    Filled();
}

void PanelPopupDailyRewardsStatus::Appear() {
    if (!IsClaimed(*_calendar, _day) && !IsMissed(*_calendar, _day)) RestartRoutine("ShowWhen", ShowWhen());
}

Routine PanelPopupDailyRewardsStatus::ShowWhen() {
    for (std::int64_t left; (left = _calendar->SecondsUntil(_day)) > 0; co_await Seconds(0.5))
        labelStatus->SetText(Localize("k_AVAILABLE_IN") + " " + QVAsyncTimer::FormattedTime(left));
    labelStatus->SetKey("k_DAILY_REWARDS_AVAILABLE_NOW");
}

LAYOUT_CLASS(PanelMenuDailyRewardObject);
LAYOUT_CLASS(PanelDailyRewardGrid);
LAYOUT_CLASS(PanelPopupDailyRewards);

static constexpr int Week = 7;

void PanelMenuDailyRewardObject::EnableReward(const Calendar& calendar, int day) {
    if (!_item) {
        _item = &Layout::Make<PanelMenuItemObject>(*objItem);
        _item->InitItem(false);
    }
    bool claimed = IsClaimed(*calendar, day), missed = IsMissed(*calendar, day),
         next = day == calendar->CurrentReward();
    _item->EnableItem(ItemInfo(calendar->RewardsList()[std::size_t(day)].RewardItem));
    _item->SetInactive(claimed || missed);
    _item->onSelect = [=](const ItemInfo& info) { return PanelPopupDailyRewardsStatus::Open(info, calendar, day); };
    const bool waits = calendar->Status(day) == RewardStatus::UNLOCKED;
    const int number = calendar->DayNumber(day);
    labelDay->SetText(waits && next ? Localize("k_DAILY_REWARDS_TODAY") : Localize("k_DAILY_REWARDS_DAY", number));
    SetActive(spriteHighlight, next && !missed);
    spriteHighlight->SetColor(!waits ? LaterColor : number % Week == 0 ? Day7Color : ActiveColor);
    objClaimed->SetActive(claimed);
}

void PanelDailyRewardGrid::EnableCalendar(Ptr<const QV_DailyRewardManager> calendar) {
    _calendar = std::move(calendar);
    ShowTime();
    ShowWeek(std::min(_calendar->CurrentReward(), int(_calendar->RewardsList().size()) - 1) / Week);
}

void PanelDailyRewardGrid::ShowTime() {
    const std::int64_t next = _calendar->NextInSeconds();
    TimeForNextReward->SetText(next > 0 ? Localize("k_DAILY_REWARDS_NEXT", ItemLook::GetTimer(next))
                               : _calendar->CurrentRewardUnlocked() ? Localize("k_DAILY_REWARDS_AVAILABLE_NOW")
                               : _calendar->HasAllClaimed()         ? Localize("k_DAILY_REWARDS_CLAIMED")
                                                                    : "");
    DaysRemaining->SetText(DaysLeft());
}

void PanelDailyRewardGrid::ShowWeek(int week) {
    _week = week;
    int last = int(_calendar->RewardsList().size()) - 1, first = week * Week;
    std::vector<int> days;
    for (int day = first; day <= std::min(first + Week - 1, last); ++day) days.push_back(day);
    if (days.back() < last) days.push_back(last);
    buttonPrev->SetActive(week > 0);
    buttonNext->SetActive(week < last / Week);
    labelTitle->SetText(Title(week + 1, last / Week + 1));
    while (RewardObjects.size() < days.size()) {
        auto& tile = Layout::Make<PanelMenuDailyRewardObject>(*Grid);
        RewardObjects.push_back(&tile);
    }
    for (std::size_t i = 0; i < RewardObjects.size(); ++i) {
        SetActive(RewardObjects[i], i < days.size());
        if (i < days.size()) RewardObjects[i]->EnableReward(_calendar, days[i]);
    }
    Grid->Reposition();
}

std::string PanelDailyRewardGrid::Title(int week, int weeks) const {
    static constexpr const char* months[] = {"JANUARY", "FEBRUARY", "MARCH",     "APRIL",   "MAY",      "JUNE",
                                             "JULY",    "AUGUST",   "SEPTEMBER", "OCTOBER", "NOVEMBER", "DECEMBER"};
    int month = _calendar->Month();
    return month ? Localize(std::string("k_MONTH_NAME_") + months[month - 1])
                 : Localize(_calendar->RewardTitle(), week, weeks);
}

// The time until a streak ends. Some calendars are streaks: they start again if the player misses a day.
static std::string TimeToBreak(const QV_DailyRewardManager& calendar) {
    const std::int64_t left = calendar.BreaksInSeconds();
    return left > 0 && calendar.CurrentReward() > 0 ? Localize("k_DAILY_REWARDS_BREAKS", ItemLook::GetTimer(left)) : "";
}

std::string PanelDailyRewardGrid::DaysLeft() const {
    if (_calendar->HasAllClaimed()) return "";
    if (std::string time = TimeToBreak(*_calendar); !time.empty()) return time;
    int days = _calendar->DaysRemaining();
    return days == 1 ? Localize("k_DAILY_REWARDS_LAST_DAY")
                     : std::to_string(days) + Localize("k_DAILY_REWARDS_DAYS_REMAINING");
}

static const QV_RawRewardData& Today(const QV_DailyRewardManager& calendar) {
    return calendar.RewardsList()[std::size_t(calendar.CurrentReward())];
}

void PopupOfToday::ShowButtons() {
    auto waiting = QV_DailyReward::Instance().Waiting();
    labelButton->SetKey(waiting.size() > 1 ? "k_DAILY_REWARDS_CLAIM_ALL" : "k_DAILY_REWARDS_CLAIM");
    bool isDoubler = std::ranges::all_of(waiting, [](auto* calendar) { return Today(*calendar).isDoubler; });
    float times = isDoubler ? Adverts::Factor(Adverts::PLACEMENT_REWARD_DOUBLER) : 0;
    buttonAd->SetActive(times > 1);
    labelAd->SetText(times == 2 ? Localize("k_DAILY_REWARDS_TWICE") : FormatText("x{0:0.#}", times));
    gridButtons->Reposition();
}

PopupOfToday::Days PopupOfToday::Now() {
    QV_DailyReward::Instance().Update();
    Days days;
    for (auto& calendar : QV_DailyReward::Instance().Running()) days.emplace_back(calendar, calendar->SaveString());
    return days;
}

void PopupOfToday::Fill() {
    _shown = Now();
    ShowToday();
}

void PopupOfToday::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    RestartRoutine("Follow", Follow());
}

// Updates the popup: a new day brings new rewards, a missed day can end a streak, and another save has other calendars.
Routine PopupOfToday::Follow() {
    for (;; co_await Seconds(1)) {
        if (Now() != _shown) Fill();
        ShowTimes();
    }
}

void PopupOfToday::OnButton_Claim() {
    ClosePopup(true);
    PanelMenuPlayerEvents::OnToggleCurrencyFlyerEvent(true);
    QV_DailyReward::Instance().ClaimRewards();
    PanelMenuPlayerEvents::OnToggleCurrencyFlyerEvent(false);
}

void PopupOfToday::OnButton_Ad() {
    float times = Adverts::Factor(Adverts::PLACEMENT_REWARD_DOUBLER);
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_REWARD_DOUBLER,
                               {this, [this, times](bool seen) {
                                    if (!seen) return;
                                    ClosePopup(true);
                                    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
                                    auto rewards = QV_DailyReward::Instance().ClaimRewards(times);
                                    if (rewards.empty()) return PanelMenuPlayerEvents::OnToggleTallyEvent(true);
                                    std::string title = ToUpper(Localize("k_DAILY_REWARD"));
                                    RewardAnalyser::CacheRewards(eGameMode::MAX, title, "", rewards);
                                    RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {});
                                }});
}

void PanelPopupDailyRewards::Open() {
    if (QV_DailyReward::Instance().Running().empty() || !PopupManager::Instance) return;
    PopupManager::Open<PanelPopupDailyRewards>().ShowPopup();
}

void PanelPopupDailyRewards::ShowPopup() {
    TitleLabel->SetText(Localize("k_DAILY_REWARDS_TITLE"));
    DescLabel->SetText(Localize("k_DAILY_REWARDS_DESC"));
    Fill();
}

void PanelPopupDailyRewards::ShowToday() {
    auto calendars = QV_DailyReward::Instance().Running();
    if (calendars.empty()) return ClosePopup(true);
    for (std::size_t i = 0; i < calendarObjects.size(); ++i) {
        SetActive(calendarObjects[i], i < calendars.size());
        if (i < calendars.size()) calendarObjects[i]->EnableCalendar(calendars[i]);
    }
    gridCalendars->transform().SetLocalScale(glm::vec3(2 / std::max(2.0f, float(calendars.size()))));
    gridCalendars->Reposition();
    bool isWaiting = QV_DailyReward::Instance().CurrentRewardUnlocked();
    buttonBack->SetActive(isWaiting);
    gridButtons->Object().SetActive(isWaiting);
    ShowButtons();
    buttonClose->SetActive(!isWaiting);
}

void PanelPopupDailyRewards::ShowTimes() {
    for (auto& calendar : calendarObjects)
        if (calendar->Object().IsActive()) calendar->ShowTime();
}

void PanelPopupDailyRewards::OnButton_Back() {
    ClosePopup(true);
    PanelPopupDailyRewardsClaim::Open();
}
bool PanelPopupDailyRewards::EscapeKeyHandler() {
    if (!buttonBack->IsActive()) return PopupOfToday::EscapeKeyHandler();
    OnButton_Back();
    return false;
}

LAYOUT_CLASS(PanelPopupDailyRewardsClaim);
LAYOUT_CLASS(PanelPopupDailyRewardsClaimObject);

void PanelPopupDailyRewardsClaimObject::EnableReward(const QV_DailyRewardManager& calendar) {
    int week = calendar.CurrentReward() / 7 + 1, weeks = (int(calendar.RewardsList().size()) + 6) / 7;
    labelTitle->SetText(Localize(calendar.RewardTitle(), week, weeks));
    if (!_item) {
        _item = &Layout::Make<PanelMenuItemObject>(*objItem);
        _item->InitItem(false);
    }
    _item->EnableItem(ItemInfo(Today(calendar).RewardItem));
    _item->TellName();
    ShowTime(calendar);
}
void PanelPopupDailyRewardsClaimObject::ShowTime(const QV_DailyRewardManager& calendar) {
    labelTime->SetText(TimeToBreak(calendar));
}

void PanelPopupDailyRewardsClaim::Open() {
    QV_DailyReward::Instance().Update();
    if (QV_DailyReward::Instance().Waiting().empty() || !PopupManager::Instance) return;
    auto& popup = PopupManager::Open<PanelPopupDailyRewardsClaim>();
    popup.labelTitle->SetText(Localize("k_DAILY_REWARDS_TITLE"));
    popup.Fill();
    popup.Filled();
}

// Closes the popup if nothing is left to claim, for example because the rewards were claimed on another machine.
void PanelPopupDailyRewardsClaim::ShowToday() {
    auto waiting = QV_DailyReward::Instance().Waiting();
    if (waiting.empty()) return ClosePopup(true);
    gridRewards->transform().SetLocalScale(glm::vec3(2 / std::max(2.0f, float(waiting.size()))));
    ShowTiles(_rewards, *gridRewards, waiting.size(), [&](auto& row, std::size_t i) { row.EnableReward(*waiting[i]); });
    ShowButtons();
}
void PanelPopupDailyRewardsClaim::ShowTimes() {
    auto waiting = QV_DailyReward::Instance().Waiting();
    for (std::size_t i = 0; i < waiting.size(); ++i) _rewards[i]->ShowTime(*waiting[i]);
}

void PanelPopupDailyRewardsClaim::OnButton_Calendar() {
    ClosePopup(true);
    PanelPopupDailyRewards::Open();
}
