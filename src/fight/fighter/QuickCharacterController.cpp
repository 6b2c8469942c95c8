#include "fight/fighter/QuickCharacterController.h"

#include "fight/events/FightEffectEvents.h"
#include "fight/fighter/AnimationController.h"

void QuickCharacterController::EnableDisableMeshRender(bool enable) {
    if (enable == isMeshVisible_) return;
    isMeshVisible_ = enable;
    FightEffectEvents::OnShowRobot(Get<AnimationController>(), enable);
}
