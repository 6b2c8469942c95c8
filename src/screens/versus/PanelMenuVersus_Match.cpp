#include "screens/versus/PanelMenuVersus.h"

#include <algorithm>
#include <utility>

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/scene/Time.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "player/TeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferTypes.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/EntryFee.h"
#include "screens/nodemap/MapFight.h"
#include "screens/squad/PanelPopupRepair.h"
#include "screens/squadselect/PanelMenuSquadSelectEvents.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/versus/PanelPopupSponsorDetails.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelNotificationEvents.h"

void PanelMenuVersus::SelectMode(Ptr<EventData> event) {
    if (IsBusy()) return;
    if (!event) return Enter({});
    if (event->Status() == QV_LeagueStatus::UpComing) return Say("k_NAV_VERSUS", "k_EVENT_UPCOMING_DESC");
    if (event->Status() != QV_LeagueStatus::Started) {
        if (State() != eVersusState::MODES) Go(eVersusState::MODES);
        return SayOver(*event);
    }
    if (LacksConnection(*event) || LacksPass(*event) ||
        LacksRobots(*event, eIngameOfferPlacement::PVP_CHARACTER_UPSALE))
        return;
    if (event->IsSponsored() && !event->bIsSelected) SignUp(event);
    else PayEntry(event);
}

// Opens the form with which the player signs up for a sponsored event.
void PanelMenuVersus::SignUp(Ptr<EventData> event) {
    auto signedUp = [=, this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        PopupManager::Instance->DeactivatePopup(popup);
        if (button == PopupButtonClick::CenterButtonClick) Enter(event);
    };
    PopupManager::Open<PanelPopupSponsorDetails>({this, signedUp}).ShowPopup(event);
}

// The entry fee is paid once for each event.
void PanelMenuVersus::PayEntry(Ptr<EventData> event) {
    const ModeData* rules = event->modeData.Get();
    if (event->bIsSelected || !rules || rules->costType == eCurrency::None || rules->cost < 1) return Enter(event);
    EntryFee::Ask(event, rules->cost, "PaidPVPEvent", {this, [=, this](bool hasPaid) {
                                                           if (hasPaid || event->Status() != QV_LeagueStatus::Started)
                                                               // If the event is over, `Enter` tells the player.
                                                               Enter(event);
                                                       }});
}

static void MarkSinglesAsSeen() {
    if (!std::exchange(PlayerProgressionData::Instance->m_PvPProgressionData->m_TagModeUnPlayed, 0)) return;
    PlayerSaveData::Changed(PlayerSaveData::PROGRESSION);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::VERSUS);
}

void PanelMenuVersus::Enter(Ptr<EventData> event) {
    if (event || State() == eVersusState::MODES) OnVersusEntered(event);
    if (event && !EventManager::Instance->SelectEvent(event)) return SayOver(*event);
    VersusBout::Current().Choose(event ? eVersusMode::TAG : eVersusMode::SINGLE, event);
    if (!event) MarkSinglesAsSeen();
    ShowTeam();
}

bool PanelMenuVersus::IsOpen() {
    const VersusBout& bout = VersusBout::Current();
    if (!bout.IsOver()) return true;
    Go(eVersusState::MODES);
    if (bout.event) return SayOver(*bout.event), false;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_CHALLENGE_LATE", bout.wantedName), 4);
    LeaveChallenge();
    return false;
}

Routine PanelMenuVersus::WatchMatch() {
    for (;; co_await Seconds(1))
        if (State() == eVersusState::MATCH && MaySayOver() && IsOpen()) HasFollowedChallenge();
}

bool PanelMenuVersus::HasFollowedChallenge() {
    VersusBout& bout = VersusBout::Current();
    if (!bout.IsOutdated()) return false;
    bout.Meet(*search.User(), search.Summary());
    Go(eVersusState::MATCH);
    return true;
}

void PanelMenuVersus::ShowTeam() {
    VersusBout& bout = VersusBout::Current();
    bout.FillTeam();
    UIManager::Instance->ShowSquadSelectTeam({.mode = IsRivals() ? eGameMode::PVP_RIVAL : eGameMode::PVP_EVENT,
                                              .opponent = bout.awaited,
                                              .slot = bout.Places() == 1 ? 0 : -1,
                                              .places = bout.Places(),
                                              .rules = bout.EntryRules(),
                                              .cost = bout.SearchCost(false),
                                              .isOver = [] { return VersusBout::Current().IsOver(); },
                                              .back = bout.metAt ? &LeaveChallenge : Callback<>(),
                                              .done = {this, [this] { FindMatch(false); }}});
}

void PanelMenuVersus::FindMatch(bool again) {
    if ((again && IsBusy()) || search.Now() == VersusSearch::State::Running || !IsOpen()) return;
    const VersusBout& bout = VersusBout::Current();
    int least = IsRivals() ? 1 : bout.Places();  // a rival accepts a team of any size
    auto squad = bout.Squad();
    if (int(squad.size()) < least)
        return PanelNotificationTextEvents::AttemptShowText(
            Localize(least > 1 ? "k_VS_EVENT_TEAM_SHORT" : "k_VS_TEAM_SHORT", least), 3);
    if (std::ranges::count_if(squad, [](auto& robot) { return robot->CurrentHealth() > 0; }) < least)
        return OfferRepair(squad);
    // Without a connection, a first search leads back to the choice of a team, from where the player can search again.
    if (!AsyncGameManager::CheckNetworkAvailable()) return again ? void() : ShowTeam();
    // Forgets the opponents that were found earlier. They don't fit another team, and rivals may have changed their
    // teams.
    if (!again || IsRivals()) AsyncMatchMaking::Instance->ClearOpponentUserList();
    UISounds::Play("Purchased");
    if (again) panelMatch->ShowOpponent(false);
    RestartRoutine("DelayedSearch",
                   DelayedSearch(VersusBout::Current().DecideDeathSquad(), {this, [this, again] { PayMatch(again); }}));
}

void PanelMenuVersus::OfferRepair(const VersusOpponents::Robots& squad) {
    ShowTeam();
    Ptr<CharacterDetails> broken =
        *std::ranges::find_if(squad, [](auto& robot) { return robot->CurrentHealth() <= 0; });
    PanelNotificationTextEvents::AttemptShowText(Localize("k_VS_TEAM_HURT"), 3,
                                                 [broken] { return broken->CurrentHealth() <= 0; });
    PopupManager::Open<PanelPopupRepair>().ShowPopup(squad, broken);
}

Routine PanelMenuVersus::DelayedSearch(bool isDeathSquad, Callback<> found) {
    {
        WaitingSign sign(Localize(VersusBout::Current().wanted.empty() ? "k_CONNECT_SEARCH" : "k_CONNECT_FETCH"));
        search.Begin(VersusBout::Current(), isDeathSquad);
        // No time limit is needed, because each request ends by itself.
        while (search.Now() == VersusSearch::State::Running) co_await RealSeconds(0.1f);
    }
    const bool hasFound = search.Now() == VersusSearch::State::Found;
    search.Cancel();
    if (hasFound) co_return found();
    if (State() == eVersusState::MATCH) panelMatch->ShowOpponent(true);
    Say("k_NAV_VERSUS", search.IsUnknown() ? "k_VS_NO_SUCH_NAME" : "k_VS_NOBODY_FOUND");
}

// The search is paid when an opponent was found. The event may end while the player exchanges gold for the price.
void PanelMenuVersus::PayMatch(bool again) {
    if (!IsOpen()) return;
    Currency cost = VersusBout::Current().SearchCost(again);
    if (!cost.Valid()) return Meet(again);
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    wallet.Ensure(cost.Type, int(cost.Amount), {this, [=, this, &wallet](bool isThere) {
                                                    if (!isThere && again) panelMatch->ShowOpponent(true);
                                                    if (!isThere || !IsOpen()) return;
                                                    wallet.AttemptDebit(cost.Type, int(cost.Amount), "VersusSearch",
                                                                        {});
                                                    Meet(again);
                                                }});
}

void PanelMenuVersus::Meet(bool again) {
    VersusBout::Current().Meet(*search.User(), search.Summary());
    OnOpponentFound(again);
    Go(eVersusState::MATCH);
}

void PanelMenuVersus::Accept() {
    if (IsBusy() || !IsOpen() || HasFollowedChallenge()) return;
    if (IsRivals()) return BeginRun();
    VersusBout& bout = VersusBout::Current();
    PlayerData::Instance->m_XpLevels->CacheXpBeforeFight();
    bout.EnterRing();
    UIManager::Instance->ShowSquadSelect({eGameMode::PVP_EVENT, MapPosition::Current().m_currentEpisode,
                                          eDifficulty::EASY, bout.Squad(), MapPosition::Current().m_episodeNode, 0,
                                          [](const MapFight::Robots& robots) {
                                              MapFight::SetFighters(robots);
                                              GameManager::Instance->AttemptChangeState(eGameState::GAME);
                                          }});
}
