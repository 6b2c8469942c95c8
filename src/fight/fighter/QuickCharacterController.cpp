#include "fight/fighter/QuickCharacterController.h"

#include <glm/common.hpp>

#include "engine/render/Drawable.h"
#include "engine/render/Particles.h"
#include "fight/FightTypes.h"
#include "fight/body/RobotPiece.h"
#include "fight/vfx/ZELTVFXManager.h"

namespace {

constexpr std::string_view WeaponBones[] = {"Robot R Hand", "Robot L Hand", "Robot Neck", "Robot L Clavicle",
                                            "Robot R Clavicle"};
void SetActive(const Ref<SceneObject>& object, bool active) {
    if (object) object->SetActive(active);
}

}  // namespace

void QuickCharacterController::SetRenderers() {
    m_renderers.clear();
    for (auto* drawn : Object().GetAllInChildren<engine::Drawable>(true)) m_renderers.push_back(drawn);
}

void QuickCharacterController::SetProbes() {
    for (auto& drawn : m_renderers)
        if (drawn) drawn->Object().layer = LayerRobot;
}

void QuickCharacterController::SetWeaponBones() {
    for (std::string_view name : WeaponBones)
        if (SceneObject* bone = GetNodeForWeapon(name) ? nullptr : Object().FindChild(name))
            m_weaponNodes.push_back(bone);
}

void QuickCharacterController::DisableRipOffBodyPartMish(SceneObject* parent) {
    if (!parent) return;
    for (auto* piece : parent->GetAllInChildren<RobotPiece>(true)) piece->isLost = true;
}

void QuickCharacterController::EnableDisableMeshRender(bool enable, SceneObject* parent) {
    SceneObject& branch = parent ? *parent : Object();
    for (auto* drawn : branch.GetAllInChildren<engine::Drawable>(true)) drawn->SetEnabled(enable);
    for (auto* cloud : branch.GetAllInChildren<engine::Particles>(true)) cloud->SetEnabled(enable);
    if (!enable)
        for (auto* effect : branch.GetAllInChildren<ZELTVFXObject>()) effect->StopVFX();
    if (parent) return;
    SetActive(m_BlobShadowFootL, enable), SetActive(m_BlobShadowFootR, enable);
}
