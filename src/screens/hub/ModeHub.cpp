#include "screens/hub/ModeHub.h"

#include <utility>

#include "config/Localization.h"
#include "hub/AsyncGameManager.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/offers/OfferManager.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"
#include "progression/events/ModeData.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "ui/Gains.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

void ModeHub::ShowPage(int page) {
    if (page != page_ || !pages_[page].stays) HidePage();
    if (page != page_ && page_ != NoPage) UISounds::Play("Transition");
    page_ = page;
    isShown_ = true;
    if (auto& open = pages_[page].open) open();
}

void ModeHub::HidePage() {
    if (!std::exchange(isShown_, false)) return;
    row_.clear();
    if (auto& close = pages_[page_].close) close();
}

void ModeHub::ShowRow(std::vector<std::string> cards, engine::UIScrollView& scroll, const engine::UIGrid& grid) {
    if (cards == row_) return scroll.UpdatePosition();
    row_ = std::move(cards);
    ShowFromBeginning(scroll, row_.size(), grid);
}

// Drops the results of a fight if the screen closes while it still shows them, for example when the player is removed
// from the alliance.
void ModeHub::PrepareDisablePanel(bool) {
    HidePage();
    if (isTelling_) ForgetFight(), EndTelling();
}

void ModeHub::GoBack() {
    if (InTransition()) return;
    if (isTelling_) return UIManager::OnMenuShowToastEvent();
    if (auto back = pages_[page_].back) back();
    else UIManager::OnMenuQuitPopupEvent();
}

void ModeHub::Say(const char* title, const char* body) {
    PopupManager::Ask("PanelPopupOk", "ok", {.title = Localize(title), .body = Localize(body)});
}

bool ModeHub::MaySayOver() const { return !IsBusy() && !PopupManager::Instance->TellsOfGains(); }

// Says that an event is over. Mentions prizes only if the player can have won one.
void ModeHub::SayOver(const EventData& event) {
    const bool pays = !event.rankRewards().empty() || !event.Role(EventBoard::Alliance).rewards.empty();
    const bool hasPrize = pays && event.IsPlaced();
    PopupManager::Instance->CloseSeen();
    PopupManager::Tell(Localize("k_EVENT_ENDED"),
                       Localize(hasPrize ? "k_EVENT_ENDED_DESC" : "k_EVENT_ENDED_NOTHING", event.league->name));
}

// Whether the player has the rarities that the event asks for, but none of the robots that it names.
static bool LacksNamed(const ModeData& rules) {
    const PlayerData& player = *PlayerData::Instance;
    return !rules.characterList.empty() && !player.DoesContainCharacterWithNames(rules.characterList) &&
           (rules.rarityList.empty() || player.DoesContainCharacterWithRarities(rules.rarityList));
}

bool ModeHub::LacksRobots(const EventData& event, eIngameOfferPlacement offer) {
    const ModeData* rules = event.modeData.Get();
    std::string lack = rules ? rules->GetUnmetRule() : "";
    if (lack.empty()) return false;
    std::string title = Localize("k_NO_ELIGIBLE_HEADLINERS_TITLE");
    CharacterUpsaleCondition kinds{rules->rarityList, rules->colorList, rules->showTypeList};
    bool isOffered = !LacksNamed(*rules) && OfferManager::Instance().AttemptOffer(offer, kinds, title);
    if (!isOffered) PopupManager::Ask("PanelPopupOk", "ok", {.title = title, .body = lack});
    return true;
}

bool ModeHub::LacksConnection(const EventData& event) {
    return !event.bIsSelected && !AsyncGameManager::CheckNetworkAvailable();
}

bool ModeHub::LacksPass(const EventData& event) {
    if (!event.LacksPass()) return false;
    PopupManager::Ask(
        "PanelPopupYesNo", "SeasonPass",
        {.title = Localize("k_POP_OBJ_SEASON_TITLE"), .body = Localize("k_EVENT_NEEDS_PASS"), .enterSaysYes = true},
        OnYes([] { UIManager::Instance->ShowObjectives(eObjectivesState::SEASON); }));
    return true;
}

void ModeHub::LoadLeaderboard(Ptr<EventData> event) {
    if (!IsBusy() && event && !PanelConnectingEvents::isActive)
        RestartRoutine("DelayedLoadLeaderboard", DelayedLoadLeaderboard(event));
}

// Whether the leaderboard hides other players' points, except friends', as it does in versus.
static bool HidesPoints(const EventData& event) {
    return event.mode == eGameMode::PVP_EVENT || event.mode == eGameMode::PVP_SEASONS;
}

static Ptr<QV_LeaderboardConfig> BoardOf(const EventData& event) {
    auto board = event.GetLeaderboard(event.Role(EventBoard::Ranked).lb_id);
    for (const EventBoardRole& role : event.boards)
        if (!board) board = event.GetLeaderboardWith_lb_tag(role.lb_tag);
    return board;
}

Routine ModeHub::DelayedLoadLeaderboard(Ptr<EventData> event) {
    auto board = BoardOf(*event);
    if (!board) co_return;
    Ptr<QV_GameScores> before = board->gameScores;
    auto hasFailed = std::make_shared<bool>(false);
    if (!EventManager::Instance->GetLeaderboards(*event, board->id,
                                                 [hasFailed](auto&, bool isThere) { *hasFailed = !isThere; }))
        co_return PanelPopupLeaderboard::Open(event->league->name, {});
    {
        WaitingSign sign;
        for (float waited = 0; board->gameScores == before && !*hasFailed && waited < 10; waited += 0.1f)
            co_await RealSeconds(0.1f);
    }
    if (board->gameScores == before) Say("k_POP_ERROR_HEADER", "k_POP_ERROR_MISC");
    else PanelPopupLeaderboard::Open(event, *board->gameScores, HidesPoints(*event));
}

Routine ModeHub::DelayedShow(Callback<> show) {
    while (IsBusy()) co_await NextFrame();
    if (IsShown()) show();
}

void ModeHub::BeginTelling() {
    if (std::exchange(isTelling_, true)) return;
    UIManager::Instance->ShowBlocker();
}

// Gives the buttons back after the results of a fight, and then shows whatever has waited for the player, such as a new
// level.
void ModeHub::EndTelling() {
    isTelling_ = false;
    UIManager::Instance->HideBlocker();
    UIManager::Instance->ToggleNavigation(true, false);
    if (IsShown()) UIManager::Instance->GetMenuTutorialActive();
    else ShowGains();  // the player has gone to another screen
}
