#include "analytics/QVA.h"
#include "engine/base/Log.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"

namespace QVA {
namespace {

// Logs the result of a pin in a ring fight, such as "P1T:Success|812.5": the player's first robot, which has 812.5
// points of health, has pinned a robot without health.
void Note(const ControlsScript& pinning, bool isCountOut, bool success) {
    const bool isPlayer = pinning.IsPlayer();
    const ZELTTagTeam& team =
        *Fight::Current().teams.Team(isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT);
    Log::Debug("Analytics", "pin {}{}{}:{}|{}", isPlayer ? "P" : "O", team.GetPlayerIndex() + 1, isCountOut ? "T" : "F",
               success ? "Success" : "Fail", pinning.Robot().m_HealthManager->CurrentHealth());
}

const Topic pins([] { When(RingExchange::OnPinEnds, Note, true); });

}  // namespace
}  // namespace QVA
