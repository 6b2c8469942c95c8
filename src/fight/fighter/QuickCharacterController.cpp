#include "fight/fighter/QuickCharacterController.h"

#include <glm/common.hpp>

#include "engine/render/Drawable.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/body/RobotBody.h"
#include "fight/events/FightEffectEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/vfx/ZELTVFXObject.h"

namespace {

constexpr std::string_view WeaponBones[] = {"Robot R Hand", "Robot L Hand", "Robot Neck", "Robot L Clavicle",
                                            "Robot R Clavicle"};
constexpr std::string_view MountPoints[] = {"Robot L Clavicle Weapon Dummy",
                                            "Robot R Clavicle Weapon Dummy",
                                            "Robot L Hand Weapon Dummy",
                                            "Robot R Hand Weapon Dummy",
                                            "UpperSpine Weapon Dummy",
                                            "Robot L Forearm Weapon Dummy",
                                            "Robot Spine2 Weapon Dummy",
                                            "Weapon1",
                                            "Weapon2"};

void SetActive(const Ref<SceneObject>& object, bool active) {
    if (object) object->SetActive(active);
}

}  // namespace

void QuickCharacterController::Enabled() {
    if (!wasShown_) HideAllWeapons();
    wasShown_ = true;
}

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

void QuickCharacterController::HideAllWeapons() {
    for (std::string_view name : MountPoints)
        if (SceneObject* point = Object().FindChild(name)) point->SetActive(false);
}

void QuickCharacterController::ShowAccessories(bool inFight) {
    for (auto& accessory : m_accEnableList) SetActive(accessory, inFight);
    for (auto& accessory : m_accDisableList) SetActive(accessory, !inFight);
}

void QuickCharacterController::DisableRipOffBodyPartMish(SceneObject* parent) {
    if (!parent) return;
    for (auto* drawn : parent->GetAllInChildren<engine::Drawable>(true)) drawn->SetEnabled(false);
}

void QuickCharacterController::EnableDisableMeshRender(bool enable, SceneObject* parent) {
    SceneObject& branch = parent ? *parent : Object();
    for (auto* drawn : branch.GetAllInChildren<engine::Drawable>(true)) drawn->SetEnabled(enable);
    for (auto* cloud : branch.GetAllInChildren<engine::Particles>(true)) cloud->SetEnabled(enable);
    if (!enable)
        for (auto* effect : branch.GetAllInChildren<ZELTVFXObject>()) effect->StopVFX();
    if (parent) return;
    SetActive(m_BlobShadowFootL, enable), SetActive(m_BlobShadowFootR, enable);
    if (enable == isMeshVisible_) return;
    isMeshVisible_ = enable;
    FightEffectEvents::OnShowRobot(Get<AnimationController>(), enable);
}

// --- The whole body fades and grows. 3 is there, 0 is gone: shaders read it under that name.

void QuickCharacterController::CharacterFadeOut(float duration) {
    engine::Material::SetGlobal("_FadeDir", -0.2f);
    RestartRoutine("Fade", Fade(3, 0, duration));
}
void QuickCharacterController::CharacterFadeIn(float duration) {
    engine::Material::SetGlobal("_FadeDir", 0.2f);
    RestartRoutine("Fade", Fade(0, 3, duration));
}

Routine QuickCharacterController::Fade(float from, float to, float duration) {
    auto show = [this](float value) {
        engine::Material::SetGlobal("_Fade", value);
        if (auto* body = Get<RobotBody>()) body->SetOpacity(value / 3);
    };
    for (float elapsed = 0; elapsed < duration; elapsed += Time::Delta()) {
        show(glm::mix(from, to, elapsed / duration));
        co_await NextFrame();
    }
    if (auto* body = to > 0 ? Get<RobotBody>() : nullptr) body->SetOpacity(1);
}

void QuickCharacterController::CharacterScale(float target, float duration) {
    StartRoutine("Scale", Scale(target, duration));
}

Routine QuickCharacterController::Scale(float target, float duration) {
    float from = transform().LocalScale().x;
    for (float elapsed = 0; elapsed < duration; elapsed += Time::Delta()) {
        transform().SetLocalScale(glm::vec3(glm::mix(from, target, elapsed / duration)));
        co_await NextFrame();
    }
    transform().SetLocalScale(glm::vec3(target));
}
