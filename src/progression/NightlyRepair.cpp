#include "progression/NightlyRepair.h"

#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr std::int64_t Day = 86400;

bool IsFightingRival(const CharacterDetails& robot) {
    return PlayerData::Instance->m_teamSystem->BusyIn(robot.Info(), eGameMode::STORY_MODE) == eGameMode::PVP_RIVAL;
}

std::int64_t LastTime() { return ParseLong(PlayerData::Instance->m_launchDate, GameClock::Seconds()); }

}  // namespace

bool NightlyRepair::IsDue() { return LastTime() / Day < GameClock::Seconds() / Day; }

void NightlyRepair::Update() {
    PlayerData& player = *PlayerData::Instance;
    std::int64_t now = GameClock::Seconds(), last = LastTime();
    if (last / Day == now / Day) return;
    player.m_launchDate = std::to_string(now);
    if (last > now) return;  // the clock was ahead when `m_launchDate` was set, so this isn't a new day
    for (const auto& robot : player.AllCharacters())
        if (!IsFightingRival(*robot)) robot->MakeWhole();
    SaveChanges::Changed(SaveChanges::MY_PLAYER | SaveChanges::MY_CHARACTERS);
    OnRepaired();
}

std::int64_t NightlyRepair::TimeUntil(const CharacterDetails& robot) {
    return IsFightingRival(robot) ? 0 : Day - GameClock::Seconds() % Day;
}
