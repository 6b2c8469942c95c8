#include "progression/mapfight/FreeRepair.h"

#include <algorithm>
#include <utility>

#include "core/PerRun.h"
#include "player/PlayerData.h"
#include "progression/MatchUp.h"
#include "progression/mapfight/MapPlace.h"
#include "robots/CharacterDetails.h"

static PerRun<FreeRepair::Healths> repaired;

FreeRepair::Healths FreeRepair::TakeRepaired() { return std::exchange<FreeRepair::Healths>(repaired, {}); }

void FreeRepair::Exchange(Healths& healths) {
    for (auto& [robot, health] : healths) {
        float before = robot->CurrentHealth();
        robot->SetCurrentHealth(health);
        health = before;
    }
}

void FreeRepair::RepairAll() {
    repaired.clear();
    for (auto& robot : PlayerData::Instance->AllCharacters())
        if (robot->IsHurt()) repaired.emplace_back(robot, robot->FullHealth());
    Exchange(repaired);
}

bool FreeRepair::IsDue(const MatchUp& match) {
    auto mayGo = [&](auto& robot) { return match.GetEligible(robot) && robot->IsFit(); };
    return std::ranges::count_if(PlayerData::Instance->AllCharacters(), mayGo) < match.PlayerCount();
}
bool FreeRepair::IsDue(const MapPlace& place) {
    return place.HasOwnTeam() && place.IsFightKnown() && IsDue(MatchUp(*place.Node(), 0));
}

bool FreeRepair::ForNextTry(const MapPlace& place) {
    bool isNext = place.IsPlayersOwn() && place.IsThere() && place.IsTriedAgain();
    if (!isNext || !IsDue(place)) return false;
    RepairAll();
    return !TakeRepaired().empty();
}
