#include "fight/body/RobotTearing.h"

#include "fight/FightTypes.h"
#include "fight/body/RobotDebris.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/vfx/ZELTVFXManager.h"

void RobotTearing::TearOff(AnimationController& robot, eRipOff part) {
    const RobotConfig* config = robot.robotConfiguration;
    if (!config) return;
    const Ref<SceneObject>* parts[] = {&config->Neck, &config->L_Arm, &config->R_Arm, &config->L_Leg, &config->R_Leg};
    SceneObject* torn = parts[int(part)]->Get();
    if (!torn || !torn->IsActive()) return;
    if (auto* effects = ZELTVFXManager::Instance())
        effects->PlayVFX(eVfxNames::ripoff_short_circuit, torn->Parent(), torn->transform.Position(),
                         robot.transform().Rotation(), 0, true);
    constexpr float strengths[] = {2.5f, 3.5f, 3.5f, 5, 5};  // metres a second, away from the opponent
    glm::vec3 push = robot.transform().Forward() * -strengths[int(part)];
    for (RobotPiece* piece : torn->GetAllInChildren<RobotPiece>()) RobotDebris::Throw(*piece, push);
    torn->SetActive(false);
}
