#include <algorithm>
#include <utility>

#include "alliance/IngameAccess.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/war/AllianceWarManager.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "fight/audio/AudioManager.h"
#include "fight/match/FightForm.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/QV_League.h"
#include "platform/internet/Online.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "progression/PlayedMap.h"
#include "progression/events/EventData.h"
#include "progression/events/ScoreWait.h"
#include "progression/mapfight/EntryFee.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/war/WhyNot.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/squadselect/PanelMenuSquadSelect.h"
#include "screens/store/StoreOffers.h"
#include "ui/UISounds.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelTooltipEvents.h"

PanelMenuSquadSelect::Robots PanelMenuSquadSelect::Fighters() const {
    if (!IsSingle()) return PlacedRobots();
    Ptr<CharacterDetails> picked = PickedRobot();
    return picked ? Robots{picked} : Robots();
}

bool PanelMenuSquadSelect::CanFight(const Robots& robots) const {
    return !robots.empty() && std::ranges::all_of(robots, [this](auto& robot) { return match->CanFight(robot); });
}

bool PanelMenuSquadSelect::IsOver() const {
    const Ptr<EventData>& versus = VersusBout::Current().event;
    return IsMatched() ? versus && versus->Status() != QV_LeagueStatus::Started : PlayedMap::IsOver();
}

void PanelMenuSquadSelect::LeaveOver() {
    PopupManager::Instance->CloseSeen();
    EntryFee::GiveBack();
    UIManager::Instance->HideSquadSelect();
}

// Leaves the page as soon as this fight can't begin any more. In an alliance war, also shows how much time is left to
// begin it.
Routine PanelMenuSquadSelect::WatchEvent() {
    for (;; co_await Seconds(1)) {
        if (InTransition() || !_callback) continue;
        if (IsOver()) co_return LeaveOver();
        if (IsMatched() && VersusBout::Current().IsOutdated()) co_return UIManager::Instance->HideSquadSelect();
        if (PopupManager::Instance->PopupActive() || selectMode != eGameMode::ALLIANCE_WAR) continue;
        const int node = PlayedMap::NodeIndex();
        const AllianceWarManager& war = *AllianceWarManager::Instance;
        if (war.MapData.IsTaken(node)) co_return LosePlace(WhyNotFightAt(node));
        const std::int64_t left = war.TimeToFight(node);
        labelClock->SetText(left > 0 ? Localize("k_WAR_PLACE_CLOCK", QVAsyncTimer::FormattedTime(left)) : "");
    }
}

void PanelMenuSquadSelect::OnButton_Fight() {
    if (!_callback) return;
    if (IsOver()) return LeaveOver();
    if (!OfferForTitle()) FightSquad(Fighters());
}

// Before a title fight, the store may offer help. Returns true if it does. The fight then begins when the player
// continues without the offer.
bool PanelMenuSquadSelect::OfferForTitle() {
    return FightForm::GetFightTitle(selectFight) &&
           StoreOffers::AttemptTitleOffer(selectMode, {this, [this] { FightSquad(Fighters()); }});
}

int PanelMenuSquadSelect::AutoFightUnlockLevel() { return GameSwitches::Now().m_AutoFightUnlockLevel; }

bool PanelMenuSquadSelect::OffersAutoFight() const {
    return (selectMode == eGameMode::STORY_MODE || selectMode == eGameMode::PVE_EVENT) &&
           GameSwitches::Now().m_AutoFightEnabled;
}

bool PanelMenuSquadSelect::AutoFightUnlocked() {
    return PlayerData::Instance->m_XpLevels->m_CurrentXpLevel >= AutoFightUnlockLevel();
}

void PanelMenuSquadSelect::OnButton_AutoFight() {
    if (!_callback) return;
    if (IsOver()) return LeaveOver();
    if (!AutoFightUnlocked())
        return PanelTooltipEvents::AttemptShowTooltip(&buttonFightAuto->Object(), 2,
                                                      Localize("k_LOCKED_AUTOFIGHT_DESC", AutoFightUnlockLevel()), 32,
                                                      512, 0.33f, 5);
    Robots robots = Fighters();
    if (!CanFight(robots)) return;
    Thing ticket(eItemCategory::AUTO_WIN_TICKET, PlayedMap::GetDifficulty());
    if (PlayerData::Instance->m_PlayerInventory->Count(ticket) > 0) AskForTicket(ticket, robots);
    else LeaveFightToItself(robots);
}

void PanelMenuSquadSelect::LeaveFightToItself(const Robots& robots) {
    // Set before the chance is estimated, because the difficulty of the opponents depends on the robots.
    MapFight::SetFighters(robots);
    float chance = MapFight::ChanceByItself(robots);
    if (chance >= MapFight::SafeChance) return FightByItself(robots);
    const bool isHurt = std::ranges::any_of(robots, [](auto& robot) { return robot->IsHurt(); });
    PopupManager::Ask("PanelPopupYesNo", "",
                      {.title = Localize("k_AUTOFIGHT_ASK"),
                       .body = Localize(isHurt ? "k_AUTOFIGHT_ASK_HURT" : "k_AUTOFIGHT_ASK_INFO", int(10 * chance)),
                       .isDangerous = true},
                      {this, [this, robots](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                           PopupManager::Instance->DeactivatePopup(popup);
                           if (button == PopupButtonClick::RightButtonClick && _callback) FightByItself(robots);
                       }});
}

// Asks whether to use a ticket, with which the fight is certainly won.
void PanelMenuSquadSelect::AskForTicket(const Thing& ticket, const Robots& robots) {
    PlayerInventory& inventory = *PlayerData::Instance->m_PlayerInventory;
    PopupManager::Ask("PanelPopupYesNo", "",
                      {.title = Localize("k_ITEM_AUTO_WIN_TICKET"),
                       .body = Localize("k_TICKET_USE", inventory.Count(ticket)),
                       .left = Localize("k_TICKET_WITHOUT"),
                       .closeButton = true},
                      {this, [this, ticket, robots](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                           PopupManager::Instance->DeactivatePopup(popup);
                           bool isAnswer = button == PopupButtonClick::RightButtonClick ||
                                           button == PopupButtonClick::LeftButtonClick;
                           if (!isAnswer || !_callback) return;
                           if (button == PopupButtonClick::RightButtonClick) FightByItself(robots, ticket);
                           else LeaveFightToItself(robots);
                       }});
}

void PanelMenuSquadSelect::FightByItself(const Robots& robots, std::optional<Thing> ticket) {
    auto event = selectMode == eGameMode::PVE_EVENT ? MapPosition::Current().m_PvEEvent : Ptr<EventData>();
    ScoreWait::BeforePrize(event, {this, [=, this](bool isKnown) {
                                       if (isKnown && IsOpen()) BeginByItself(robots, ticket);
                                   }});
}

void PanelMenuSquadSelect::BeginByItself(const Robots& robots, std::optional<Thing> ticket) {
    PlayerData::Instance->UnlockAutoFight();  // the player needs no introduction to automatic fights any more
    _callback = [ticket](const Robots& fighters) {
        MapFight().Introduce(true, [ticket, fighters] {
            MapFight::FightByItself(fighters, ticket && PlayerData::Instance->m_PlayerInventory->Use(*ticket));
            UIManager::OnMenuUITransitionEvent(UIManager::MenuState::RESULTS);
        });
    };
    StartRoutine("DelayedFight", DelayedFight(robots));
}

void PanelMenuSquadSelect::FightSquad(const Robots& robots) {
    if (!CanFight(robots)) return;
    if (selectMode == eGameMode::ALLIANCE_WAR && !AllianceWarManager::Instance->HasFightLock(PlayedMap::NodeIndex()))
        return TakePlaceAgain(robots);
    auto& access = IngameAccess::Instance();
    access.GetAccess({this, [this, robots](bool granted) {
                          PanelConnectingEvents::OnHideConnectEvent();
                          if (!IsOpen()) return granted ? IngameAccess::Instance().ReleaseAccess() : void();
                          if (granted) return KeepPlace(robots);
                          if (Online())
                              PopupManager::Tell(Localize("k_POP_ILLEGAL_ACCESS_TITLE"),
                                                 Localize("k_POP_ILLEGAL_ACCESS_FIGHT"));
                      }});
    if (access.IsBusy()) PanelConnectingEvents::ShowWaiting();
}

// In an alliance war, reserves the map node again and then begins the fight. A reservation ends after some time.
void PanelMenuSquadSelect::TakePlaceAgain(const Robots& robots) {
    PanelConnectingEvents::ShowWaiting();
    int node = PlayedMap::NodeIndex();
    AllianceWarManager::Instance->TryGetFightAccessLock(
        node, {this, [this, node, robots](bool isFree) {
                   PanelConnectingEvents::OnHideConnectEvent();
                   if (!IsOpen()) return;
                   if (isFree) return FightSquad(robots);
                   const auto& war = *AllianceWarManager::Instance;
                   if (war.MapData.IsTaken(node) || !war.HolderOf(node).empty()) return LosePlace(WhyNotFightAt(node));
                   PanelNotificationTextEvents::AttemptShowText(WhyNotFightAt(node), Color(1, 0, 0), 10);
               }});
}

// Tells the service that the player takes up a challenge, so that the challenge stays open until the fight is over.
void PanelMenuSquadSelect::BeginAnswer(const Robots& robots) {
    PanelConnectingEvents::ShowWaiting();
    AskService(JoinSession{VersusBout::Current().session, QV_SignedIn::Me()},
               {this, [this, robots](auto& begun) {
                    PanelConnectingEvents::OnHideConnectEvent();
                    if (!IsOpen()) return;
                    begun.IsRefused() ? GetChallenges::Refresh() : BeginFight(robots);
                }});
}

void PanelMenuSquadSelect::KeepPlace(const Robots& robots) {
    if (IsMatched() && VersusBout::Current().toBeat) return BeginAnswer(robots);
    if (selectMode == eGameMode::ALLIANCE_EVENT) AllianceBoostManager::RefreshBoostItems();
    auto* event = AllianceEventProgressionData::Of(MapPosition::Current().m_AllianceEvent);
    if (!event || !event->TimeToBegin()) return BeginFight(robots);
    PanelConnectingEvents::ShowWaiting();
    event->BeginFight({this, [this, event, robots](eNodeRefusal refusal) {
                           PanelConnectingEvents::OnHideConnectEvent();
                           if (!IsOpen()) return;
                           if (refusal == eNodeRefusal::None) return BeginFight(robots);
                           LosePlace(Localize("k_BG_PLACE_" + ToUpper(NameOf(refusal)),
                                              BusyMemberName(event->OtherAt(PlayedMap::NodeIndex()))));
                       }});
}

void PanelMenuSquadSelect::LosePlace(const std::string& why) {
    IngameAccess::Instance().ReleaseAccess();  // no fight begins here, so the player may fight on another device
    const bool isOfWar = selectMode == eGameMode::ALLIANCE_WAR;
    PanelNotificationTextEvents::AttemptShowText(why, isOfWar ? Color(1, 0, 0) : Color::White, isOfWar ? 10 : 3);
    OnBack();
}

void PanelMenuSquadSelect::BeginFight(const Robots& robots) {
    UISounds::Play("Fight_Start");
    if (auto* audio = AudioManager::Instance()) {
        for (eMusicLayers layer : {eMusicLayers::MenuIntro, eMusicLayers::MenuLoop}) audio->StopMusic(int(layer), true);
        audio->PlayPreAssignMusic(int(eMusicLayers::MenuTransition), "Menu_Music_Transition", false);
    }
    StartRoutine("DelayedFight", DelayedFight(robots));
}

Routine PanelMenuSquadSelect::DelayedFight(Robots robots) {
    auto callback = std::exchange(_callback, {});
    buttonFight->SetActive(false);
    TweenAlpha::Begin(&widgetScreen->Object(), 0.25f, 0);
    co_await Seconds(0.3f);  // waits until the page is hidden, because loading may block
    callback(robots);
}
