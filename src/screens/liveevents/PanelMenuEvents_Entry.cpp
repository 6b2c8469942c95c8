#include "screens/liveevents/PanelMenuEvents.h"

#include <utility>

#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "core/ShowTypes.h"
#include "engine/widgets/Layout.h"
#include "online/records/QV_League.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/TeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "player/offers/OfferTypes.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventSides.h"
#include "progression/events/ModeData.h"
#include "progression/mapfight/EntryFee.h"
#include "screens/home/PanelPopupEnergyInfo.h"
#include "screens/liveevents/EntryFee.h"
#include "screens/liveevents/PanelPopupBrandEvent.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"

// Asks the player which show to fight for in this event. The choice is made once.
class PanelPopupSideChoice : public PopUpBase {
public:
    static void Open(Ptr<EventData> event, Callback<const std::string& /*side*/> chosen);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridShows);

private:
    Routine WatchEvent(Ptr<EventData> event, Callback<const std::string&> chosen);
};

LAYOUT_CLASS(PanelPopupSideChoice);

void PanelPopupSideChoice::Open(Ptr<EventData> event, Callback<const std::string&> chosen) {
    auto& popup = PopupManager::Open<PanelPopupSideChoice>();
    popup.labelTitle->SetText(event->league->name);
    for (eShowType show : EventSides::Of(*event)) {
        auto& side = Layout::Make<PanelPopupBrandEventObject>(*popup.gridShows);
        side.LoadHeadliners(show, {&popup, [&popup, show, chosen] {
                                       if (popup.InTransition()) return;
                                       popup.ClosePopup(true);
                                       chosen(std::string(NameOf(show)));
                                   }});
    }
    popup.gridShows->Reposition();
    popup.StartRoutine(popup.WatchEvent(event, chosen));
}

// The caller gets an empty text in place of a show if the event ends while the popup is open.
Routine PanelPopupSideChoice::WatchEvent(Ptr<EventData> event, Callback<const std::string&> chosen) {
    while (event->Status() == QV_LeagueStatus::Started) co_await Seconds(1);
    chosen("");
    ClosePopup(true);
}

// True if the player can't enter this cooperative event because of another one. Only one is possible at a time.
static bool IsWithOtherGroup(const EventData& event) {
    auto played = EventManager::Instance->GetEvents(event.mode, QV_LeagueStatus::Started, true);
    return event.IsCoopEventInEvents() && !event.bIsSelected && std::ranges::any_of(played, [](auto& other) {
               return other->IsCoopEventInEvents() && !(other->m_PvEMode && other->m_PvEMode->IsCompleted());
           });
}

void PanelMenuEvents::SelectEvent(Ptr<EventData> event) {
    if (event->Status() == QV_LeagueStatus::UpComing) return Say("k_NAV_EVENTS", "k_EVENT_UPCOMING_DESC");
    if (event->Status() != QV_LeagueStatus::Started) return SayOver(*event);
    if (event->m_PvEMode && event->m_PvEMode->IsCompleted()) return Say("k_NAV_EVENTS", "k_EVENT_PROGRESSION_COMPLETE");
    if (LacksConnection(*event) || LacksPass(*event)) return;
    if (LacksRobots(*event, eIngameOfferPlacement::EVENT_CHARACTER_UPSALE)) return OnEventEntered(*event, false);
    if (IsWithOtherGroup(*event)) return Say("k_EVENT_ACTIVE", "k_MULTIPLE_CO_OP_EVENTS");
    if (event->selectedGroup.empty() && !EventSides::Of(*event).empty())
        return PanelPopupSideChoice::Open(event, {this, [this, event](const std::string& side) {
                                                      EventManager::Instance->SelectEvent(event, side);
                                                      SelectEvent(event);
                                                  }});
    if (!EventManager::Instance->SelectEvent(event) || !event->m_PvEMode) return;
    eventData = event;
    OnEventChosen(*event);
    if (EnterEvent()) return;
    if (event->m_PvEMode->IsUnderWay()) return GoToMap();
    const bool hasOneWay = !PanelMenuEpisodeSelect::IsOffered(*event);
    if (hasOneWay && PanelMenuEpisodeSelect::LockReason(*event, 0).empty()) return SelectEpisode(0);
    Go(eEventsState::SELECT_EPISODE);
}

void PanelMenuEvents::SelectEpisode(int difficulty) {
    if (IsBusy() || !IsRunning()) return;
    const PvEProgressionData& progress = *eventData->m_PvEMode;
    int current = progress.m_currentDifficultyIndex;
    if (current == difficulty && progress.IsUnderWay()) return GoToMap();
    if (progress.GetDifficultyStatus(difficulty) == eStatus::COMPLETED)
        return Say("k_EVENT_ACTIVE", "k_EVENT_DIFFICULTY_COMPLETE");
    if (!progress.IsUnderWay()) return EnterAnew(difficulty);
    const EpisodeDifficulty& left = eventData->m_episodeData->GetDifficulty(current);
    std::string name = left.Name(current);
    Confirm("LeaveDifficulty", Localize("k_EVENT_LEAVE_DIFFICULTY", name),
            Localize("k_EVENT_LEAVE_DIFFICULTY_INFO", name), [this, difficulty] { EnterAnew(difficulty); });
}

// If the map's end gives no more prizes, asks before the player enters, except on a map with several paths.
void PanelMenuEvents::EnterAnew(int difficulty) {
    if (eventData->m_PvEMode->HasEndPrize(difficulty) || eventData->m_episodeData->m_IsBranchNode)
        return PayEntry(difficulty);
    bool isForAlliance = eventData->mode == eGameMode::ALLIANCE_EVENT;
    Confirm("RewardsAlreadyClaimed", Localize("k_EVENT_ACTIVE"),
            Localize(isForAlliance ? "k_AE_PRIZE_CLAIMED" : "k_POP_REWARDS_ALREADY_CLAIMED"),
            [this, difficulty] { PayEntry(difficulty); });
}

void PanelMenuEvents::Confirm(const char* tag, std::string title, std::string body, std::function<void()> then) {
    PopupManager::Ask("PanelPopupYesNo", tag, {.title = std::move(title), .body = std::move(body)},
                      OnYes({this, [this, then] {
                                 if (IsRunning()) then();
                             }}));
}

// Whether the event is still running. If not, the page goes back to the list of events.
bool PanelMenuEvents::IsRunning() {
    if (eventData && eventData->Status() == QV_LeagueStatus::Started) return true;
    OnEventsTimerCompleted();
    return false;
}

void PanelMenuEvents::PayEntry(int difficulty) {
    PlayerData& player = *PlayerData::Instance;
    const int price = eventData->EntryPrice(difficulty);
    // The price of this entry, which is reported to the developers.
    if (eventData->modeData) eventData->modeData->cost = price;
    if (price > 0)
        return EntryFee::Ask(eventData, price, "PaidPVEEvent", {this, [=, this](bool hasPaid) {
                                                                    if (!hasPaid) return void(IsRunning());
                                                                    EntryFee::GiveBackUnfought(*eventData->m_PvEMode);
                                                                    Enter(difficulty);
                                                                }});
    // While an alliance plays a set of maps, each node costs energy, and the entry costs none.
    if (eventData->IsAllianceEventSet()) return Enter(difficulty);
    int cost = eventData->m_episodeData->GetEnergyInit(difficulty);
    auto* energy = player.m_PlayerModeEnergy->GetModeSpecificEnergy(Mode());
    const int lacks = cost - energy->EnergyLevel();
    if (lacks > 0 && lacks <= EntryFee::DueAtDoor(*eventData->m_PvEMode))
        // Gives back the energy for the difficulty that the player leaves, because it is needed for this entry.
        EntryFee::GiveBackAtDoor(*eventData->m_PvEMode);
    if (cost > 0 && !energy->AttemptConsumeEnergy(cost)) return PanelPopupEnergyInfo::Open(energy->m_eModeType);
    if (cost > 0) PanelMenuPlayerEvents::OnEnergyConsumeEvent(cost, energy->m_eModeType);
    // If the player leaves another difficulty without having fought for the energy paid there, gives that energy back.
    EntryFee::GiveBackUnfought(*eventData->m_PvEMode);
    EntryFee::PaidAtDoor(*eventData->m_PvEMode, cost);
    Enter(difficulty);
}

void PanelMenuEvents::Enter(int difficulty) {
    if (eventData->m_episodeData->m_costDebitFrequencey == eCostDebitFrequencey::ONCE_PER_DIFFICULTY)
        eventData->m_PvEMode->UpdateDifficultyCost(difficulty);
    OnEventEntered(*eventData, true);
    eventData->IsPaidOnce = true;
    // Robots keep the damage from the event's earlier fights, and are repaired when the player enters another event.
    if (std::exchange(LastLeague(), eventData->LeagueID()) != eventData->LeagueID()) MapProgress::RepairRobots(Mode());
    eventData->m_PvEMode->EnterDifficulty(difficulty);
    // The energy for the entry also pays for the first fight. The status says so, except on a map that an alliance's
    // members share.
    eventData->m_PvEMode->GetDifficultyData()->m_status = eStatus::ACTIVE;
    eventData->m_PvEMode->SaveProgress();
    GoToMap();
}

// Goes back to the list of events. If the event ended long before the player came here, nothing is said.
void PanelMenuEvents::OnEventsTimerCompleted() {
    if (!eventData || InTransition()) return;
    bool hasBegun = eventData->Score() > 0 || (eventData->m_PvEMode && eventData->m_PvEMode->IsUnderWay());
    constexpr std::int64_t Fresh = 300;  // seconds for which the end of an event is news
    bool isNews = eventData->league->endTimeStamp + Fresh > _cameAt;
    // Players are told nothing if they have only looked at the list and haven't begun the event.
    bool isTold = isNews && (hasBegun || State() != eEventsState::EVENTS);
    OnEventRunOut(*eventData);
    if (auto& map = eventData->m_PvEMode) {
        EntryFee::GiveBackUnfought(*map);
        map->ResetProgression();
    }
    Played() = {};
    Ptr<EventData> over = std::exchange(eventData, {});
    Go(eEventsState::EVENTS);
    if (isTold) SayOver(*over);
}
