#include <cmath>

#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "alliance/season/UnconfirmedFight.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanDataCalls.h"
#include "online/records/QV_League.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/PlayedMap.h"
#include "progression/events/EventData.h"
#include "progression/mapfight/EntryFee.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/AllianceBadges.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/events/EndOfEvent.h"
#include "screens/alliance/events/PanelMenuAllianceEvents.h"
#include "screens/alliance/events/PanelPopupNodePlayers.h"
#include "screens/alliance/treasury/PanelPopupMultiplier.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "ui/Gains.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

void PanelMenuAllianceEvents::InitializeMap() {
    panelNodes->SetGate({this, [this](int node, Callback<bool> answer) {
                             UnconfirmedFight::Settle({this, [=, this](bool isSettled) {
                                                           isSettled ? AskForPlace(node, answer) : answer(false);
                                                       }});
                         }});
    PanelMenuNodeSelect::OnSelectNodeEvent.Add(this, [this](int node) {
        if (!IsShown() || State() != eEventsState::SELECT_NODE || IsBusy()) return;
        auto* place = AllianceEventProgressionData::Of(eventData)->GetNodeData(node);
        if (place && place->IsCaptured())
            PanelPopupNodePlayers::OpenForMembers([now = CoopPlayerStats::Of({place})] { return now; },
                                                  !eventData->IsAllianceEventSet());
    });
}

// Why the player can't fight at this node.
static std::string WhyNoPlace(const AllianceEventProgressionData& record, eNodeRefusal refusal, int node) {
    const EpisodeNode* place = PlayedMap::NodeAt(node);
    if (refusal == eNodeRefusal::Taken && node == 0 && place && place->m_childrenID.size() > 1)
        return Localize("k_BG_GATE_TAKEN");
    return Localize("k_BG_PLACE_" + ToUpper(NameOf(refusal)), BusyMemberName(record.OtherAt(node)));
}

void PanelMenuAllianceEvents::AskForPlace(int node, Callback<bool> answer) {
    if (!eventData) return answer(false);  // the event has ended while the player's last points were counted
    if (!eventData->IsAllianceEventSet()) return answer(true);
    auto* record = AllianceEventProgressionData::Of(eventData);
    PanelConnectingEvents::ShowWaiting();
    auto done = [answer, record, node](eNodeRefusal refusal) {
        PanelConnectingEvents::OnHideConnectEvent();
        if (refusal != eNodeRefusal::None)
            PanelNotificationTextEvents::AttemptShowText(WhyNoPlace(*record, refusal, node), 3);
        answer(refusal == eNodeRefusal::None);
    };
    record->AcquireLockForFight(node, {this, done});
}

static const char* PrizeOf(const AllianceEventProgressionData& record, const EventSetData& set,
                           const EpisodeData& episode) {
    if (!record.HasScoredIn(set)) return "k_BG_SET_OVER_MISSED";
    if (!set.IsOver()) return "k_BG_SET_OVER_FOUGHT";
    return SetRewards::Of(set, episode).All().empty() ? "k_BG_SET_OVER_NOTHING" : "k_BG_SET_OVER_INFO";
}

// Tells the player that the set of maps is over, after asking the service for the final result.
void PanelMenuAllianceEvents::TellSetIsOver() {
    AskService(GetClanSavedData::Own(),
               {this, [this](auto&) {
                    auto* record = AllianceEventProgressionData::Of(eventData);
                    const EventSetData* set = record ? record->PlayedSet() : nullptr;
                    if (!set) return;
                    record->lastEndTold = set->m_EndTimeStamp;
                    std::string_view text = PrizeOf(*record, *set, *eventData->m_episodeData);
                    TellEnd(
                        {Localize("k_BG_SET_OVER", eventData->league->name, set->id + 1), Localize(text)},
                        text == "k_BG_SET_OVER_INFO" ? EventSets::LockKey(eventData->LeagueID(), set->id) + ":" : "");
                }});
}

// Updates the members' places on the map. Once the set of maps is over, says so and leaves the map.
Routine PanelMenuAllianceEvents::DelayedUpdatePlaces(bool wasThere) {
    constexpr int SecondsBetweenChecks = 3;
    for (int patience = 0;; co_await Seconds(1)) {
        ShowCorners();
        if (IsBusy()) continue;
        const auto* record = AllianceEventProgressionData::Of(eventData);
        bool isThere = record && State() == eEventsState::SELECT_NODE;
        if (record && eventData->IsAllianceEventSet() && !record->CurrentBattleGroup()) {
            if (wasThere && AllianceSeason::LastFight()) continue;
            if (!MaySayOver()) continue;
            EntryFee::GiveBack();
            if (std::exchange(wasThere, false)) TellSetIsOver();
            if (isThere) LeaveMap();
            continue;
        }
        wasThere = isThere;
        if (isThere && patience-- <= 0) record->FreeDeserted(), patience = SecondsBetweenChecks;
        if (isThere) ShowPlaces(), CountCompletions();
        if (isThere && !PopupManager::Instance->PopupActive() && record->TellOfCapture()) ShowGains();
    }
}

// The damage done at a node. Members who fight at the same time can do more than the opponents have health, so it is
// limited to that. The number is rounded down, so that it reaches the opponents' health only when none is left.
static std::string DamageAt(const EpisodeNode& place, double done) {
    double health = 0;
    if (const auto& fight = place.m_nodeFightList.at(0)->m_fight)
        for (auto& robot : fight->GetAllOpponents()) health += robot->m_Health;
    return Localize("k_BG_PLACE_DAMAGE", FormatText("{0:n0}", std::floor(health > 0 ? std::min(done, health) : done)));
}

// Shows at each node which member is there or has captured it, or else the damage done there.
void PanelMenuAllianceEvents::ShowPlaces() {
    const auto& record = *AllianceEventProgressionData::Of(eventData);
    for (int i = 0; auto* place = panelNodes->GetNodeObject(i); ++i) {
        const BattleGroupNodeData* data = place->Index() < 0 ? nullptr : record.GetNodeData(i);
        if (std::string other = data ? record.OtherAt(i) : ""; !other.empty())
            place->ShowMember(BusyMemberName(other), data->activeUserEndTime - GameClock::Seconds());
        else if (data && data->IsCaptured()) place->ShowMember(MemberName(data->capturedBy), 0), place->ShowBeaten();
        else if (data && data->TotalScore() >= 1) place->ShowMember(DamageAt(*place->Data(), data->TotalScore()), 0);
        else place->ShowMember("", 0);
    }
}

void PanelMenuAllianceEvents::ShowCorners() {
    labelMultiplier->SetText(AllianceBoostManager::ShownMultiplier());
    objMultiplierBadge->SetActive(AllianceBadges::Multipliers() > 0);
    labelMultiplierBadge->SetNumber(AllianceBadges::Multipliers());
}

void PanelMenuAllianceEvents::OnButton_Multipliers() {
    if (!IsBusy()) PanelPopupMultiplier::Open();
}

// Everybody who has fought on the map, with the results at all nodes.
static std::vector<CoopPlayerStats> PlayersOn(const Ptr<EventData>& event) {
    const auto* record = AllianceEventProgressionData::Of(event);
    if (!record || !event->m_episodeData->IsDifficultyValid(record->m_currentDifficultyIndex)) return {};
    std::vector<const SharedOpponent*> places;
    for (int i = 0; i < int(event->m_episodeData->GetDifficulty(record->m_currentDifficultyIndex).Nodes.size()); ++i)
        if (const BattleGroupNodeData* place = record->GetNodeData(i)) places.push_back(place);
    return CoopPlayerStats::Of(places);
}

void PanelMenuAllianceEvents::ShowPlayers() {
    PanelPopupNodePlayers::OpenForMembers([event = eventData] { return PlayersOn(event); },
                                          !eventData->IsAllianceEventSet());
}
