#include "screens/alliance/war/PanelMenuAllianceWars.h"

#include <algorithm>
#include <cmath>

#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/SharedWar.h"
#include "alliance/war/WarRecords.h"
#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/offers/OfferTypes.h"
#include "progression/MapPosition.h"
#include "progression/events/EventData.h"
#include "progression/events/Seasons.h"
#include "progression/mapfight/EntryFee.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/alliance/war/PanelPopupAllianceWarParticipants.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/liveevents/UIEvent.h"
#include "screens/squadselect/TeamRequest.h"
#include "ui/ChangingText.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/ScreenBackEvents.h"

// A war or duel between alliances that is over.
class PanelMenuAllianceWarHistoryObject : public engine::UIView {
public:
    void EnableEvent(const PastWar& war);
    void DisableEvent() { Object().SetActive(false); }
    static void ShowDetails(const PastWar& war);

    HANDLER(OnButton_Enter) { ShowDetails(_data); }

private:
    WIDGET(UILabel, labelClanOpp);
    WIDGET(UILabel, labelExpTime);
    WIDGET(UILabel, labelResult);
    WIDGET(UILabel, labelFinalScore);

    PastWar _data;
};

LAYOUT_CLASS(PanelMenuAllianceWarHistoryObject);

void PanelMenuAllianceWarHistoryObject::EnableEvent(const PastWar& war) {
    _data = war;
    Object().SetActive(true);
    labelClanOpp->SetText(UILabel::Plain("[" + war.RivalTag + "] " + war.RivalName));
    ChangingText::Show(*labelExpTime, [key = war.IsDuel ? "k_DUEL_AGO" : "k_WAR_AGO", at = war.Time] {
        return Localize(key, UIChatMessage::Ago(at));
    });
    bool isWon = war.Result() == eWarResult::WON, isLost = war.Result() == eWarResult::LOST;
    labelResult->SetKey(isWon ? "k_WAR_VICTORY" : isLost ? "k_WAR_DEFEAT" : "k_WAR_DRAW");
    labelResult->SetColor(Theme::GetColor(isWon ? "gold" : isLost ? "red" : "dim"));
    labelFinalScore->SetText(FormatText("{0} : {1}", war.Points, war.RivalPoints));
}

void PanelMenuAllianceWarHistoryObject::ShowDetails(const PastWar& war) {
    std::vector<LeaderboardPlayer> rows;
    for (auto& [userName, points] : war.Members) {
        Ptr<QV_User> member = PlayerNames::Find(userName);
        rows.push_back({.Rank = int(rows.size()) + 1,
                        .Name = member ? PlayerNames::GetUserName(*member) : Localize("k_ALLIANCE_FORMER_MEMBER"),
                        .Score = FormatText("{0:N0}", points),
                        .Player = userName == QV_SignedIn::userName,
                        .UserName = userName,
                        .IsBot = member && member->bIsBot});
    }
    PanelPopupLeaderboard::Open(Localize("k_WAR_AGAINST", war.RivalName), rows,
                                war.IsDuel ? Localize("k_DUEL_COUNTED") : "");
}

LAYOUT_CLASS(PanelMenuAllianceWars);

AllianceWarManager& PanelMenuAllianceWars::War() { return *AllianceWarManager::Instance; }

void PanelMenuAllianceWars::InitializePanel() {
    panelNodes->Initialize(true);
    AddPages();
    warObject->OnSelect.Add(this, &PanelMenuAllianceWars::SelectEvent);
    warObject->OnWithdraw.Add(this, &PanelMenuAllianceWars::Withdraw);
    warObject->OnRewards.Add(this, &PanelMenuAllianceWars::ShowRewards);
    warObject->OnMembers.Add(this, &PanelPopupAllianceWarParticipants::Open);
    panelSelectDefense->OnDefenseSelect.Add(this, &PanelMenuAllianceWars::EditDefense);
    panelSelectDefense->OnMap.Add(this, [this] {
        if (!IsBusy()) Go(eAllianceWarUIState::SELECT_NODE);
    });
    AllianceWarManager::OnWarStatusChanged.Add(this, [this](auto, auto) { Refresh(); });
    AllianceWarManager::OnRivalFound.Add(this, &PanelMenuAllianceWars::Refresh);
    AllianceWarManager::OnRefreshMemsInfoEvent.Add(this, &PanelMenuAllianceWars::Refresh);
    AllianceWarManager::OnRefreshEnlistStatusEvent.Add(this, [this](bool) { Refresh(); });
    AllianceWarManager::OnWarOverEvent.Add(this, [this](auto&) { Refresh(); });
    ScreenBackEvents::OnAllianceEventsProgressEvent.Add(this, [this] {
        if (IsShown()) RestartRoutine("DelayedEventsProgress", DelayedEventsProgress());
    });
}

void PanelMenuAllianceWars::AddPages() {
    using enum eAllianceWarUIState;
    auto toTeam = [this] { Go(War().CanPerformDefence() ? DEFENSE_TEAM : HOME); };
    panelEvents->SetActive(false);
    SetActive(panelSelectDefense, false);
    AddPage(int(HOME), {.open =
                            [this] {
                                panelEvents->SetActive(true);
                                LoadEvents();
                            },
                        .close = [this] { panelEvents->SetActive(false); }});
    AddPage(int(DEFENSE_TEAM), {.open = [this] { panelSelectDefense->LoadDefense(); },
                                .close = [this] { SetActive(panelSelectDefense, false); },
                                .back = [this] { Go(HOME); }});
    AddPage(int(SELECT_NODE),
            {.open = [this] { ShowNodes(); }, .close = [this] { HideNodes(); }, .back = toTeam, .stays = true});
}

void PanelMenuAllianceWars::Go(eAllianceWarUIState state) {
    bool isFirst = state == eAllianceWarUIState::HOME;
    OnToggleTabs(isFirst);
    UIManager::OnMenuSubstateChangeEvent(isFirst ? 0 : 1);
    if (!IsTelling()) UIManager::Instance->ToggleNavigation(true, false);
    const bool hasOwnPlace = state == eAllianceWarUIState::SELECT_NODE;
    if (!hasOwnPlace) MenuManagerEvents::OnStageBackgroundEvent(eGameMode::ALLIANCE_EVENT);
    ShowPage(int(state));
}

void PanelMenuAllianceWars::PrepareEnablePanel(bool) {
    MapPosition::Current().m_gameMode = eGameMode::ALLIANCE_WAR;
    PanelMenuPlayerEvents::OnEnergyShownEvent(eEnergyMode::ALLIANCE_WAR);
    EntryFee::GiveBack();
    if (HasWon()) BeginTelling();
    const bool isOther = std::exchange(seenClan, QV_SignedIn::ClanId()) != seenClan;
    if (isOther && FoughtNode() < 0) Go(eAllianceWarUIState::HOME);
    else GoOn();
    if (!HasWon()) FoughtNode() = -1;
    RestartRoutine("DelayedLook", DelayedLook());
}

// Updates the war regularly, so that all members see the same score even if the chat was disconnected.
Routine PanelMenuAllianceWars::DelayedLook() {
    for (;; co_await Seconds(5)) War().LookAgain();
}

// Whether the alliance takes part in the war, and the attack hasn't begun.
static bool IsSettingUp() {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    return war.IsEnlisted() && war.WarStatus() < eAllianceWarStates::BATTLE;
}

PanelMenuAllianceWars::eAllianceWarUIState PanelMenuAllianceWars::StateNow() const {
    using enum eAllianceWarUIState;
    if (FoughtNode() >= 0 && (HasWon() || War().CanAttack())) return SELECT_NODE;
    if (State() == SELECT_NODE && (isRivalsMap ? War().CanAttack() : War().CanPerformDefence())) return SELECT_NODE;
    return State() == DEFENSE_TEAM && IsSettingUp() ? DEFENSE_TEAM : HOME;
}

void PanelMenuAllianceWars::GoOn() {
    const eAllianceWarUIState next = StateNow();
    const bool isSentHome = State() == eAllianceWarUIState::SELECT_NODE && next != State() && War().IsBattleOver();
    const std::string who = State() > next ? War().CalledOffBy() : "";
    if (!who.empty())
        PanelNotificationTextEvents::AttemptShowText(Localize("k_ALLIANCE_ACTIVITY_WAR_CALLED_OFF", MemberName(who)),
                                                     4);
    Go(next);
    if (isSentHome) PopupManager::Instance->CloseSeen();
}

// Tells a player who is still placing defenders that the attack has begun. If there are changes to save, `WarPlacement`
// tells the player instead.
void PanelMenuAllianceWars::TellIfAttackBegins() const {
    using enum eAllianceWarUIState;
    const bool isSettingUp = State() == DEFENSE_TEAM || (State() == SELECT_NODE && !isRivalsMap);
    if (!isSettingUp || War().WarStatus() != eAllianceWarStates::BATTLE) return;
    if (War().HasEditLock() && War().HasMovedDefenders()) return;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_WAR_SET_UP_OVER"), 4);
}

void PanelMenuAllianceWars::Refresh() {
    if (IsShown()) WhenFree({this, &PanelMenuAllianceWars::ShowNow});
}
void PanelMenuAllianceWars::ShowNow() {
    if (StateNow() != State()) return TellIfAttackBegins(), GoOn();
    if (State() == eAllianceWarUIState::HOME) LoadEvents();
    if (State() == eAllianceWarUIState::DEFENSE_TEAM) panelSelectDefense->LoadDefense();
    if (State() != eAllianceWarUIState::SELECT_NODE) return;
    panelNodes->RefreshNodes();
    if (War().CanAttack()) ShowFighters();
    else panelPlacement->ShowMembers();
}

void PanelMenuAllianceWars::LoadEvents() {
    warObject->EnableWarObject();
    objEmpty->SetActive(!warObject->Object().IsActive());
    ChangingText::Show(*labelEmpty, [] {
        const Ptr<EventData> next = Seasons::Next(eGameMode::ALLIANCE_WAR);
        return next ? next->league->name + "\n" + UIEvent::TimeLine(*next) : Localize("k_WAR_NONE");
    });
    PanelMenuItemObject::ShowSmallRewards(*gridRewards, War().Rewards(true));
    LoadHistory();
}

static std::vector<PastWar> PastWarsAndDuels() {
    std::vector<PastWar> past = AllianceWarManager::Instance->History();
    if (Ptr<QV_Clan> clan = SharedWar::OwnClan())
        for (const PastWar& duel : SharedWar::ReadShared<std::vector<PastWar>>(*clan, PastDuelsKey))
            past.push_back(duel);
    StableSort(past, std::greater(), &PastWar::Time);
    return past;
}

void PanelMenuAllianceWars::LoadHistory() {
    const std::vector<PastWar> wars = PastWarsAndDuels();
    objNoHistory->SetActive(wars.empty());
    ShowTiles(historyObjects, *gridHistory, wars.size(), [&](auto& row, std::size_t i) { row.EnableEvent(wars[i]); });
    scrollHistory->InvalidateBounds();
    scrollHistory->UpdatePosition();
}

// The prizes for reaching certain numbers of points. When the battle is over, or the whole map of the rival is
// captured, the remaining ones are out of reach, and are shown without progress.
static EventPrizes Milestones(const EventData& event) {
    const AllianceWarManager& war = *AllianceWarManager::Instance;
    EventPrizes milestones = EventPrizeList::OfMilestones(event);
    for (EventPrize& one : milestones)
        if (!one.isClaimed && (war.IsBattleOver() || war.MapData.IsAllTaken()))
            one.isNext = false, one.progress = -1, one.note = war.IsBattleOver() ? "" : Localize("k_WAR_NONE_LEFT");
    return milestones;
}

// The player's place in the ranking. Empty until the war has ended.
static std::string PlaceAtEnd(const EventData& event) {
    if (event.Status() != QV_LeagueStatus::Completed) return "";
    return " · " +
           (event.Place() > 0 ? Localize("k_UI_EVENT_RANK", event.Place()) : Localize("k_UI_EVENT_NO_RANK_LEFT"));
}

// The first page has the prizes of the whole alliance, the others those for the player's own points.
static std::vector<PanelPopupEventRewards::Page> PrizePages(const Ptr<EventData>& event) {
    EventPrize won{.title = Localize("k_WAR_VICTORY"),
                   .note = Localize("k_WAR_PRIZE_WON_INFO"),
                   .items = AllianceWarManager::Instance->Rewards(true)};
    EventPrize lost{.title = Localize("k_WAR_DEFEAT"),
                    .note = Localize("k_WAR_PRIZE_LOST"),
                    .items = AllianceWarManager::Instance->Rewards(false)};
    std::string points = Localize("k_UI_EVENT_POINTS", FormatText("{0:n0}", std::floor(std::max(0.0, event->Score()))));
    std::string reached =  // how many milestones are reached: in words, because two numbers would look like points
        Localize("k_MILESTONES_REACHED", event->progressRewardIndex + 1, event->progressRewards().size());
    return {{Localize("k_WAR_PRIZES"), Localize("k_WAR_PRIZES_INFO"), {won, lost}},
            {Localize("k_MILESTONES"), points + " · " + reached, Milestones(*event)},
            {Localize("k_RANK_CURRENT_EV"), points + PlaceAtEnd(*event), EventPrizeList::OfPlaces(*event)}};
}

void PanelMenuAllianceWars::ShowRewards() { PanelPopupEventRewards::Open(War().CurrentEventData(), &PrizePages); }

// Signs the alliance up, or opens what belongs to the war's phase.
void PanelMenuAllianceWars::SelectEvent() {
    if (IsBusy() || !AsyncGameManager::CheckNetworkAvailable()) return;
    if (War().IsBattleOver()) return PanelPopupAllianceWarParticipants::Open();
    if (LacksRobots(*War().CurrentEventData(), eIngameOfferPlacement::EVENT_CHARACTER_UPSALE))
        return PanelMenuEventsEvents::OnEventEntered(*War().CurrentEventData(), false);
    if (War().CanParticipate() && !War().IsEnlisted()) return Enlist(true);
    // The rival's map can be looked at even when all of it is captured.
    Go(War().CanAttack() ? eAllianceWarUIState::SELECT_NODE : eAllianceWarUIState::DEFENSE_TEAM);
}

// If `done` is false, says that the request has failed. Otherwise shows the text `success`, if there is one.
static void TellOutcome(bool done, const char* success = nullptr) {
    PanelConnectingEvents::OnHideConnectEvent();
    const char* text = done ? success : "k_ALLIANCE_SERVER_ERROR";
    if (text) PanelNotificationTextEvents::AttemptShowText(Localize(text), 3);
}

void PanelMenuAllianceWars::Enlist(bool takesPart) {
    if (IsBusy()) return;
    PanelConnectingEvents::ShowWaiting();
    War().AttemptEnlist(takesPart, {this, [this](bool done) {
                                        TellOutcome(done);
                                        Refresh();
                                    }});
}

void PanelMenuAllianceWars::Withdraw() {
    if (IsBusy()) return;
    auto question = PopupManager::Ask("PanelPopupYesNo", "Withdraw",
                                      {.title = Localize("k_WAR_WITHDRAW"), .body = Localize("k_WAR_WITHDRAW_INFO")},
                                      OnYes({this, [this] { Enlist(false); }}));
    if (!question) return;
    AllianceWarManager::OnWarStatusChanged.Add(&*question, [question](auto, auto) { question->ClosePopup(true); });
}

void PanelMenuAllianceWars::EditDefense(int slot) {
    if (IsBusy()) return;
    Team& team = PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam;
    UIManager::Instance->ShowSquadSelectTeam(
        {.mode = eGameMode::ALLIANCE_DEFENSE,
         .slot = slot,
         .places = team.GetUnlockedSlotCount(),
         .isOver = [] { return !IsSettingUp(); },
         .done = {this, [this] {
                      PlayerSaveData::Instance->Save(SaveTo::Service);
                      if (War().IsEnlisted() && !IsSettingUp())
                          PanelNotificationTextEvents::AttemptShowText(Localize("k_WAR_SET_UP_OVER"), 4);
                      if (!War().TakesGuards()) return;
                      PanelConnectingEvents::ShowWaiting();
                      War().UpdateActiveMemberData({this, [](bool done) {
                                                        TellOutcome(done, !War().Rival() ? "k_WAR_DEFENDERS_READY"
                                                                          : War().IsInReserve()
                                                                              ? "k_WAR_DEFENDERS_WAIT"
                                                                              : "k_WAR_DEFENDERS_SENT");
                                                    }});
                  }}});
}
