#include "fight/body/ModifierController.h"

#include "engine/render/Material.h"
#include "fight/body/PartClips.h"
#include "fight/body/RobotBody.h"
#include "fight/body/WeaponScript.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "fight/vfx/VFXManager.h"
#include "ui/events/FightSoundEvents.h"

namespace {

bool IsClip(eModifierState state) {
    using enum eModifierState;
    return (state >= Clip_1 && state <= Clip_4) || state == Clip_5 || state == Clip_6;
}

QuickCharacterController* ModelOf(AnimationController* robot) {
    return robot ? robot->Get<QuickCharacterController>() : nullptr;
}

}  // namespace

void ModifierController::SetState(const ModifierObject& object, const ModifierState& state,
                                  AnimationController* controller, bool _instantiatematerial) {
    Enter(state, object.m_position, object.m_rotation, true, controller, _instantiatematerial);
}
void ModifierController::SetState(eModifierTypes, const ModifierState& state, AnimationController* controller,
                                  bool _instantiatematerial) {
    Enter(state, {0, 0, 0}, {0, 90, 0}, false, controller, _instantiatematerial);
}

void ModifierController::Enter(const ModifierState& state, glm::vec3 position, glm::vec3 rotation, bool placesItself,
                               AnimationController* controller, bool _instantiatematerial) {
    bool clip = IsClip(state.m_state), enables = state.m_state == eModifierState::ENABLE;
    if (clip || (enables && placesItself)) EnableModifier(position, rotation, controller, _instantiatematerial);
    if (clip) PlayAnim(state);
    if (clip || enables || state.m_state == eModifierState::DISABLE || state.m_state == eModifierState::EFFECT_ONLY)
        PlayEffects(state);
    if (state.m_state == eModifierState::DISABLE) DisableModifier();
}

void ModifierController::EnableModifier(glm::vec3 position, glm::vec3 rotation, AnimationController* controller,
                                        bool _instantiatematerial) {
    bool mirrored = controller && controller->m_mirror == 1;
    auto* drawn = Object().GetInChildren<RobotPiece>(true);
    if (_instantiatematerial && m_firstTime && drawn && !drawn->solids.empty()) {
        m_mat = Make<engine::Material>(*drawn->solids[0].paint);
        drawn->solids[0].paint = m_mat;
        m_firstTime = false;
    }
    Object().SetActive(true);
    transform().SetPosition(tornAt_.value_or(mirrored ? position * glm::vec3(-1, 1, 1) : position));
    transform().SetAngles(rotation);
    m_animIdentifier = _instantiatematerial && mirrored ? "Opp_" : "";
}

void ModifierController::PlayAnim(const ModifierState& state) {
    auto* clips = Object().GetInChildren<PartClips>(true);
    std::string name(NameOf(state.m_state));
    if (clips) clips->Play(m_animIdentifier + name);
    if (!state.m_disableOnFinish) return;
    const PartClips::Clip* clip = clips ? clips->Find(name) : nullptr;
    CallLater("DisableModifier", clip ? clip->length : 0, [this] { DisableModifier(); });
}

void ModifierController::PlayEffects(const ModifierState& state) {
    if (state.m_audioChannel != eAudioSource::NONE) {
        bool inCage = Fight::Current().setup.matchType == eMatchType::SPECIAL_8 && !state.m_audioKey_OnCage.empty();
        FightSoundEvents::OnPlayAudio(state.m_audioChannel, inCage ? state.m_audioKey_OnCage : state.m_audioKey, false,
                                      0);
    }
    auto* effects = VFXManager::Instance();
    if (!effects) return;
    constexpr int plain = -1;
    if (state.m_hitVfx != eVFXName::None) effects->PlayVFX(state.m_hitVfx, &Object(), plain, state.m_hitEffectOffset);
    for (const ModifierVFXConfig& effect : state.m_VFXConfigList)
        effects->PlayVFX(effect.m_VFX, GetModiferHelperTrns(effect.m_Helper), plain, effect.m_Offset, effect.m_isSticky,
                         -1, effect.m_OrientAsParent);
}

void ModifierController::DisableModifier() { Object().SetActive(false); }

std::vector<Ref<SceneObject>> ModifierController::GetModiferHelperTrns(eModifierHelpers helper) const {
    std::vector<Ref<SceneObject>> points;
    for (auto& point : m_ModifierTransList)
        if (point.m_Helper == helper) points.push_back(point.m_ModifierTransform);
    if (SceneObject* named = points.empty() ? Object().FindChild(NameOf(helper)) : nullptr) points.push_back(named);
    return points;
}

namespace {

// The joint at which the torn part's arm was attached. Null if the part is no arm.
const char* ArmOf(SceneObject& part) {
    return part.FindChild("Robot R Ro Clavicle")   ? "Robot R Clavicle"
           : part.FindChild("Robot L Ro Clavicle") ? "Robot L Clavicle"
                                                   : nullptr;
}

}  // namespace

// Remembers where the part was torn off. Heights in the part's clip are shares of the height of that place.
void ModifierController::BeginAt(SceneObject& torn) {
    glm::vec3 place = torn.transform.Position();
    tornAt_ = {place.x, 0, place.z};
    if (auto* clips = Object().GetInChildren<PartClips>(true)) clips->height = place.y;
}

// The turn with which a torn arm comes to lie flat on the floor, however it was bent.
static glm::quat LyingFlat(SceneObject& part, bool right) {
    auto joint = [&](const char* name) {
        SceneObject* found = part.FindChild(std::string(right ? "Robot R Ro " : "Robot L Ro ") + name);
        return found ? found->transform.LocalPosition() : glm::vec3(0);
    };
    glm::vec3 upper = joint("UpperArm"), hand = joint("Hand") - upper, elbow = joint("Forearm") - upper;
    glm::vec3 aside = glm::cross(elbow, hand);
    if (glm::length(aside) < 1e-4f) aside = glm::cross(glm::vec3(1, 0, 0.01f), hand);
    if (glm::length(aside) < 1e-6f) return {1, 0, 0, 0};
    glm::vec3 along = glm::normalize(hand), up = glm::normalize(aside);
    return glm::inverse(glm::quat_cast(glm::mat3(up, along, glm::cross(up, along))));
}

void ModifierController::SetMesh(AnimationController* controller) {
    auto* model = ModelOf(controller);
    if (!model) return;
    const char* side = ArmOf(Object());
    if (SceneObject* arm = side ? model->GetNodeForWeapon(side) : nullptr) {
        BeginAt(*arm), TornPart::CopyArm(*arm, Object(), side[6] == 'R');
        if (auto* clips = Object().GetInChildren<PartClips>(true)) clips->lying = LyingFlat(Object(), side[6] == 'R');
    }
    if (SceneObject* neck = Object().FindChild("Robot Ro Neck") ? model->GetNodeForWeapon("Robot Neck") : nullptr)
        BeginAt(*neck), TornPart::CopyHead(*neck, Object());
    DisableMesh(controller);
}

void ModifierController::DisableMesh(AnimationController* controller) {
    auto* model = ModelOf(controller);
    if (!model) return;
    if (const char* side = ArmOf(Object())) model->DisableRipOffBodyPartMish(model->GetNodeForWeapon(side));
    if (Object().FindChild("Robot Ro Neck")) model->DisableRipOffBodyPartMish(model->GetNodeForWeapon("Robot Neck"));
}
