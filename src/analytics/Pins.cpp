#include "analytics/Pins.h"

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

std::vector<PinStatus> listOfPinStatus;

std::string PinStatus::Format() const {
    return prefix + NumberText(playerIdx + 1) + (isForcePin ? "T" : "F") + ":" + (success ? "Success" : "Fail") + "|" +
           NumberText(healthAmount);
}

namespace {

void Note(const ControlsScript& pinning, bool isCountOut, bool success) {
    bool isPlayer = pinning.IsPlayer();
    const ZELTTagTeam& team =
        *Fight::Current().teams.Team(isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT);
    listOfPinStatus.push_back({isPlayer ? "P" : "O", team.GetPlayerIndex(), success,
                               pinning.Robot().m_HealthManager->CurrentHealth(), isCountOut});
    Log::Debug("Analytics", "pin {}", listOfPinStatus.back().Format());
}

const Topic pins([] { When(RingExchange::OnPinEnds, Note, true); });

}  // namespace
}  // namespace QVA
