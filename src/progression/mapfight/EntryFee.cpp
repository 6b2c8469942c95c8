#include "progression/mapfight/EntryFee.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/PerRun.h"
#include "core/SaveChanges.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/mapfight/MapPlace.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

struct PaidEntry {
    const MapProgress* map = nullptr;
    int energy = 0, difficulty = 0, node = 0;
    eStatus mapStatus = eStatus::LOCKED, nodeStatus = eStatus::LOCKED;
};
struct Entries {
    KnownNode entered;   // the last node for which OnNodeEntered was raised, so that it isn't raised again
    KnownNode firstTry;  // a node that the player has entered for the first time since beginning the map
    PaidEntry paid, paidAtDoor;
};
PerRun<Entries> now;

int& PaidInWar() { return PlayerProgressionData::Instance->m_unFinishedFightData->m_paidWarEnergy; }
ModeSpecificEnergy& Energy(eGameMode mode) {
    return *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(mode);
}

[[maybe_unused]] const bool forgets = (MapEvents::OnFightEnds.Add(&EntryFee::Forget), true);

}  // namespace

void EntryFee::Forget() { now.entered = {}, now.paid = now.paidAtDoor = {}; }

bool EntryFee::CanPay(const MapPlace& place) {
    return place.EnergyCost() <= std::max(Energy(place.Progress()->Mode()).EnergyLevel(), 0);
}

void EntryFee::Pay(const MapPlace& place) {
    MapProgress& map = *place.Progress();
    const int cost = place.EnergyCost(), at = map.m_currentNodeIndex;
    ModeSpecificEnergy& energy = Energy(map.Mode());
    energy.AttemptConsumeEnergy(cost);
    if (cost > 0 || now.entered.node != place.Node()) now.paid = {};
    auto* difficulty = map.GetDifficultyData();
    if (auto* node = difficulty ? difficulty->GetNode(at) : nullptr; node && cost > 0)
        now.paid = {&map, cost, map.m_currentDifficultyIndex, at, difficulty->m_status, node->m_status};
    if (map.Mode() == eGameMode::ALLIANCE_WAR) PaidInWar() = now.paid.energy;
    if (cost > 0) PanelMenuPlayerEvents::OnEnergyConsumeEvent(cost, energy.m_eModeType);
    const KnownNode here = place.Known();
    MapPosition::Current().m_gameMode = map.Mode();  // listeners of the event below ask for this mode's team
    map.RecallChosenEnhancement();
    if (place.Node() && std::exchange(now.entered, here) != here) MapEvents::OnNodeEntered(map, *place.Node());
    if (!place.IsTriedAgain()) now.firstTry = here;
    if (difficulty) difficulty->m_status = eStatus::ACTIVE;
    map.SetNodeActive(at);
    if (cost > 0) {
        map.SaveProgress();
        SaveChanges::Changed(SaveChanges::ALL);
    }
}

bool EntryFee::TakeFirstTry(const EpisodeNode& node) { return std::exchange(now.firstTry, {}).node == &node; }

static void Refund(eGameMode mode, int paidEnergy) {
    if (Energy(mode).GiveBack(paidEnergy))
        PanelNotificationTextEvents::AttemptShowText(
            Localize(mode == eGameMode::ALLIANCE_WAR ? "k_ENTRY_GIVEN_BACK_WAR" : "k_ENTRY_GIVEN_BACK", paidEnergy), 3);
    SaveChanges::Changed(SaveChanges::ALL);
}

void EntryFee::PaidAtDoor(const MapProgress& map, int energy) { now.paidAtDoor = {&map, energy}; }
int EntryFee::DueAtDoor(MapProgress& map) {
    const auto* record = map.GetDifficultyData();
    bool hasTaken = record && std::ranges::count(record->m_nodes, eStatus::COMPLETED, &NodeProgressionData::m_status);
    return now.paidAtDoor.map == &map && !hasTaken ? now.paidAtDoor.energy : 0;
}
void EntryFee::GiveBackAtDoor(MapProgress& map) {
    const int due = DueAtDoor(map);
    now.paidAtDoor = {};
    if (due > 0) Refund(map.Mode(), due);
}

static void OpenOtherWays(MapProgress& map, DifficultyProgressionData& record) {
    const auto way = DifficultyProgressionData::GetNodeListFromString(record.m_CurrentTraversingPath);
    const auto episode = map.GetCurrentEpisode();
    const EpisodeNode* from = way.empty() || !episode ? nullptr : episode->GetNode(record.m_id, way.back());
    for (int child : from ? from->m_childrenID : std::vector<int>())
        if (auto* node = record.GetNode(child); node && node->m_status == eStatus::INVALID)
            node->m_status = eStatus::UNLOCKED;
}

void EntryFee::GiveBack() {
    MapProgress* map = PlayedMap::Progress();
    if (now.paid.energy < 1 || now.paid.map != map) return;
    const PaidEntry entry = std::exchange(now.paid, {});
    auto* difficulty = map->GetDifficultyData(entry.difficulty);
    auto* node = difficulty ? difficulty->GetNode(entry.node) : nullptr;
    if (node && node->m_status == eStatus::ACTIVE) {  // other members of an alliance may have closed the node meanwhile
        node->m_status = entry.nodeStatus;
        OpenOtherWays(*map, *difficulty);
    }
    if (difficulty && difficulty->m_status == eStatus::ACTIVE) difficulty->m_status = entry.mapStatus;
    if (map->Mode() == eGameMode::ALLIANCE_WAR) PaidInWar() = 0;
    Refund(map->Mode(), entry.energy);
}

// Gives nothing back for a node without a fight, because that node has already given its reward.
void EntryFee::GiveBackUnfought(MapProgress& map) {
    auto* difficulty = now.paid.map == &map ? map.GetDifficultyData(now.paid.difficulty) : nullptr;
    auto* place = difficulty ? difficulty->GetNode(now.paid.node) : nullptr;
    if (place && place->m_status == eStatus::ACTIVE) GiveBack();
    GiveBackAtDoor(map);
}
