#include "progression/mapfight/FreeRepair.h"

#include <algorithm>
#include <utility>

#include "core/PerRun.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "player/PlayerData.h"
#include "progression/MatchUp.h"
#include "progression/PlayerProgressionData.h"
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

// Whether the player would get a free repair of all robots after leaving the fight now. `hurt` gives the team the
// health that it would have.
static bool IsDueAfter(auto hurt) {
    const ZELTTagTeam* team = Fight::Current().teams.PlayerTagTeam();
    if (!team) return false;
    FreeRepair::Healths before;
    for (auto& robot : team->PlayerDetails()) before.emplace_back(robot, robot->CurrentHealth());
    hurt(*team);
    const bool isDue = FreeRepair::IsDue(MapPlace());
    FreeRepair::Exchange(before);
    return isDue;
}

bool FreeRepair::IsDueAfterGivingUp() {
    return IsDueAfter([](const ZELTTagTeam& team) {
        for (int i = 0; i < team.PlayerCount(); ++i) {
            CharacterDetails& robot = *team.GetPlayerDetails(i);
            robot.SetCurrentHealth(i == team.GetPlayerIndex() ? 0 : team.HealthLeft(i) * robot.FullHealth());
        }
    });
}
bool FreeRepair::IsDueAfterClosing() {
    return IsDueAfter([](const ZELTTagTeam&) {
        auto fight = *PlayerProgressionData::Instance->m_unFinishedFightData;
        fight.UpdateCharactersForUnFinishedFights();
    });
}

bool FreeRepair::ForNextTry(const MapPlace& place) {
    bool isNext = place.IsPlayersOwn() && place.IsThere() && place.IsTriedAgain();
    if (!isNext || !IsDue(place)) return false;
    RepairAll();
    return !TakeRepaired().empty();
}
