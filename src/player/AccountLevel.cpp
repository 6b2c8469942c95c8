#include "player/AccountLevel.h"

#include <fmt/format.h>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/GameTypes.h"
#include "core/SaveChanges.h"

int AccountLevel::UnlockLevel(eGameMode mode) {
    const GameVariables& rules = GameVariables::Instance();
    return mode == eGameMode::PVP_EVENT        ? rules.VersusUnlockLevel
           : mode == eGameMode::PVE_EVENT      ? rules.PvEEventUnlockLevel
           : mode == eGameMode::ALLIANCE_EVENT ? rules.AllianceUnlockLevel
                                               : 0;
}
bool AccountLevel::IsModeOpen(eGameMode mode) {
    if (mode == eGameMode::ALLIANCE_EVENT && !GameSwitches::Now().AllianceModeValid()) return false;
    return OfPlayer() >= UnlockLevel(mode) || HasOpened(mode);
}

static std::string MarkOf(eGameMode mode) { return fmt::format(";{};", Number(mode)); }
bool AccountLevel::HasOpened(eGameMode mode) {
    return Instance && Instance->ModesUnlocked.find(MarkOf(mode)) != std::string::npos;
}
void AccountLevel::Open(eGameMode mode) {
    if (!Instance || HasOpened(mode)) return;
    Instance->ModesUnlocked += MarkOf(mode);
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
}
