#include "screens/liveevents/PanelPopupEventRewards.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventSides.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupEventRewardsObject);
LAYOUT_CLASS(PanelPopupEventRewards);

void PanelPopupEventRewardsObject::EnableReward(const EventPrize& prize) {
    Object().SetActive(true);
    spriteBackground->SetSprite(prize.isNext ? "ButtonBlue" : "ButtonMetalBlack");
    labelTitle->SetText(prize.title);
    // What an event's partner gives isn't an item of the game, so the row shows its name.
    bool isPartners = !prize.items.empty() && prize.items[0].m_ItemCategory == eItemCategory::SPONSORED_EV_ITEM;
    labelProgress->SetText(isPartners ? ItemLook::GetTitle(ItemInfo(prize.items[0])) : prize.note);
    bool isAlone = labelProgress->Text().empty() && prize.progress < 0;
    labelTitle->SetPlace({labelTitle->Place().x, isAlone ? 0 : 20});
    SetActive(barProgress, prize.progress >= 0);
    barProgress->SetValue(prize.progress);
    objClaimed->SetActive(prize.isClaimed);
    TweenAlpha::Begin(&Object(), 0, prize.isClaimed ? 0.5f : 1);
    objLocked->SetActive(prize.isLocked);
    PanelMenuItemObject::ShowSmallRewards(*gridItems, prize.items);
    bool hasMark = prize.isClaimed || prize.isLocked;
    gridItems->transform().SetLocalPosition({hasMark ? 390.0f : 470.0f, 0, 0});
}

// Some leaderboards list only players who have won enough points. Returns a text that says so, or an empty one.
static std::string WhyNotOnBoard(const EventData& event, double score) {
    if (event.MinScoreForLB() <= 0 || !event.IsScoreLessMinScoreForLB(score)) return {};
    bool isOver = event.Status() == QV_LeagueStatus::Completed;
    return Localize(isOver ? "k_POP_SCORE_MIN_RANK_REWARDS_COMPLTED_TEXT" : "k_POP_SCORE_MIN_RANK_REWARDS_TEXT",
                    FormatText("{0:n0}", event.MinScoreForLB()));
}

// Whether the event ranks alliances instead of players.
static bool IsOfAlliances(const EventData& event) {
    const std::string& alliances = event.Role(EventBoard::Alliance).lb_tag;
    return !alliances.empty() && event.Role(EventBoard::Ranked).lb_tag == alliances;
}

static std::vector<PanelPopupEventRewards::Page> PagesOf(const Ptr<EventData>& event) {
    auto board = event->GetLeaderboard(event->Role(EventBoard::Ranked).lb_id);
    std::int64_t rank = event->Place(), total = board ? board->totalEntries : 0;
    bool isShared = event->IsCoopEventInEvents();
    double score = std::max(event->SharedScore(), board && board->you ? board->you->score : 0.0);
    std::string points = Localize(isShared                ? "k_UI_EVENT_POINTS_TOGETHER"
                                  : IsOfAlliances(*event) ? "k_UI_EVENT_POINTS_ALLIANCE"
                                                          : "k_UI_EVENT_POINTS",
                                  FormatText("{0:n0}", std::floor(score)));
    std::string side = EventSides::OwnName(*event);
    const bool isOver = event->Status() == QV_LeagueStatus::Completed;
    std::string place = rank <= 0      ? Localize(isOver ? "k_UI_EVENT_NO_RANK_LEFT" : "k_UI_EVENT_NO_RANK")
                        : side.empty() ? Localize("k_UI_EVENT_RANK", rank)
                                       : Localize("k_SIDE_RANK", rank, side);
    std::int64_t last = EventPrizeList::LastPlace(*event, total);
    if (event->Status() == QV_LeagueStatus::Started)
        place += " · " + (rank > last ? Localize("k_UI_EVENT_RANK_UNPAID", last) : Localize("k_UI_EVENT_RANK_PAID"));
    std::string reached =
        Localize("k_MILESTONES_REACHED", event->progressRewardIndex + 1, event->progressRewards().size());
    std::vector<PanelPopupEventRewards::Page> pages{
        {Localize("k_UI_EVENT_MAP"), "", EventPrizeList::OfMap(*event)},
        {Localize("k_MILESTONES"), points + " · " + reached, EventPrizeList::OfMilestones(*event)},
        {Localize("k_RANK_CURRENT_EV"), points + " · " + place, EventPrizeList::OfPlaces(*event),
         WhyNotOnBoard(*event, score)}};
    if (auto chain = EventPrizeList::OfChain(*event); !chain.empty())
        pages[0] = {Localize("k_CHAIN_FIGHTS"), Localize("k_CHAIN_INFO"), std::move(chain)};
    if (event->IsCoopBased()) pages[0] = {Localize("k_COOP_TARGETS"), "", EventPrizeList::OfTargets(*event)};
    else if (isShared) std::swap(pages[0], pages[1]);  // what the players reach together comes first
    if (event->IsAllianceEventSet())
        pages.insert(pages.begin(), {Localize("k_BG_SO_FAR"), "", SetRewards::List(event)});
    return pages;
}

void PanelPopupEventRewards::Open(const Ptr<EventData>& event) { Open(event, &PagesOf); }

void PanelPopupEventRewards::Open(const Ptr<EventData>& event, Fill fill) {
    auto& popup = PopupManager::Open<PanelPopupEventRewards>();
    popup._event = event, popup._fill = std::move(fill);
    auto follow = [&popup](EventData& changed, auto&&...) {
        if (&changed == popup._event.Get()) popup.UpdatePages();
    };
    EventData::OnScoreUpdatedEvent.Add(&popup, follow);
    CooperativeTargets::OnChanged.Add(&popup, follow);
    popup.labelTitle->SetText(event->league->name);
    popup.LoadPages();
    popup.ShowTabs();
    if (!popup.pages.empty()) popup.ShowPage(0);
    popup.Filled();
}

void PanelPopupEventRewards::Appear() { RestartRoutine("DelayedUpdatePages", DelayedUpdatePages()); }

// Whether the event is a quest, season or alliance event that is over. Then it has no card any more, and the next one
// may have the same name.
static bool IsGone(const EventData& event) {
    using enum eGameMode;
    constexpr std::array followed{ALLIANCE_EVENT, ALLIANCE_RIVAL, ALLIANCE_SEASONS, PVP_SEASONS};
    bool isFollowed = event.m_ThisEventQuest || std::ranges::count(followed, event.mode);
    return isFollowed && event.Status() == QV_LeagueStatus::Completed;
}

// Updates the pages, because other players win meanwhile. Closes the popup when the event is gone.
Routine PanelPopupEventRewards::DelayedUpdatePages() {
    const bool wasGone = IsGone(*_event);  // if the popup was opened after the end, the results stay
    while (wasGone || !IsGone(*_event)) {
        EventManager::Instance->GetLeaderboards(*_event);
        const PvEProgressionData* map = _event->m_PvEMode.Get();
        if (_event->IsCoopBased() && map && (map->IsUnderWay() || map->IsCompleted())) _event->coopTargets->Refresh();
        co_await Seconds(4);
        UpdatePages();
    }
    ClosePopup(true);
}

void PanelPopupEventRewards::UpdatePages() {
    const std::size_t before = pages.size();
    LoadPages();
    if (pages.size() != before) ShowTabs();  // a page may disappear when the event ends
    if (_page < pages.size()) ShowRows();
    else if (!pages.empty()) ShowPage(0);
}

void PanelPopupEventRewards::LoadPages() {
    pages = _fill(_event);
    std::erase_if(pages, [](const Page& page) { return page.prizes.empty(); });
}

void PanelPopupEventRewards::ShowTabs() {
    bool hasTabs = pages.size() > 1;
    gridPages->Object().SetActive(hasTabs);
    scrollRewards->Panel().SetHeight(hasTabs ? 440 : 520);
    scrollRewards->Panel().SetPlace({0, hasTabs ? -50 : -10});
    for (std::size_t i = 0; i < spritePages.size(); ++i) {
        SetActive(spritePages[i], i < pages.size());
        if (i < pages.size()) labelPages[i]->SetText(pages[i].title);
    }
    gridPages->Reposition();
}

void PanelPopupEventRewards::ShowRows() {
    const EventPrizes& prizes = pages[_page].prizes;
    labelPoints->SetText(pages[_page].points);
    ShowTiles(rewardObjects, *gridRewards, prizes.size(),
              [&](auto& row, std::size_t i) { row.EnableReward(prizes[i]); });
}

void PanelPopupEventRewards::ScrollToNext() {
    scrollRewards->ResetPosition();
    const EventPrizes& prizes = pages[_page].prizes;
    auto next = std::ranges::find_if(prizes, &EventPrize::isNext);
    if (next == prizes.end()) return;
    scrollRewards->MoveRelative({0, gridRewards->cellHeight * float(std::max(0L, next - prizes.begin() - 1))});
    scrollRewards->RestrictWithinBounds(true);
}

void PanelPopupEventRewards::ShowPage(std::size_t page) {
    _page = page;
    for (std::size_t i = 0; i < spritePages.size(); ++i) {
        spritePages[i]->SetSprite(i == page ? "ButtonGold" : "ButtonDark");
        labelPages[i]->SetFont(i == page ? "buttonDark" : "button");
    }
    ShowRows();
    ScrollToNext();
    if (pages[page].notice.empty()) return;
    PopupManager::TellNow(Localize("k_POP_SCORE_MIN_RANK_REWARDS_TITLE"), pages[page].notice);
}
