#include "engine/base/Text.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/RobotConfig.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

void AnimationEvents::GetHandles() {
    const RobotConfig& robot = *animController->robotConfiguration;
    auto find = [](const Ref<SceneObject>& below, std::string_view name) {
        return below ? Ref<SceneObject>(below->FindChild(name)) : nullptr;
    };
    InitSparkingEffectPartsOfReactant();
    LeftHand = find(robot.L_Arm, "Robot L Hand"), RightHand = find(robot.R_Arm, "Robot R Hand");
    LeftFoot = find(robot.L_Leg, "Robot L Toe0"), RightFoot = find(robot.R_Leg, "Robot R Toe0");
    L_Clavicle = robot.L_Arm, R_Clavicle = robot.R_Arm;
}
void AnimationEvents::InitSparkingEffectPartsOfReactant() {
    const RobotConfig& robot = *animController->robotConfiguration;
    auto find = [](const Ref<SceneObject>& below, std::string_view name) {
        return below ? Ref<SceneObject>(below->FindChild(name)) : nullptr;
    };
    Neck = robot.Neck, Head = robot.Head;
    MiddleBody = find(robot.Torso, "Robot Spine2");
    LeftKnee = find(robot.L_Leg, "Robot L Calf"), RightKnee = find(robot.R_Leg, "Robot R Calf");
}

SceneObject* AnimationEvents::GetTransformForSparkEffect(SparkingPartReactant part) const {
    const Ref<SceneObject>* parts[] = {nullptr,   &Head,      &Neck,     &MiddleBody, &LeftKnee,   &RightKnee,
                                       &LeftHand, &RightHand, &LeftFoot, &RightFoot,  &L_Clavicle, &R_Clavicle};
    auto index = std::size_t(part);
    return index > 0 && index < std::size(parts) ? parts[index]->Get() : nullptr;
}
glm::vec3 AnimationEvents::GetSpartEffectPos(SparkingPartReactant part) const {
    SceneObject* found = GetTransformForSparkEffect(part);
    return found ? found->transform.Position() : glm::vec3(0);
}

// A point between the camera and the part, so that the body doesn't hide the effect.
glm::vec3 AnimationEvents::GetPosition(SparkingPartReactant part, float scaleFactor) const {
    glm::vec3 place = GetSpartEffectPos(part);
    const SpecialCamera* special = Opponent() ? Opponent()->MySPCam() : nullptr;
    const Component* camera = gc.Get();
    if (special && special->bSPCamActive) camera = special;
    if (!camera) return place;
    glm::vec3 from = camera->transform().Position();
    return from + (place - from) * scaleFactor;
}

namespace {

bool ReadEffect(const std::string& text, FightEffect& effect) {
    auto fields = Split(text, '|');
    if (fields.size() != 2) return false;
    effect.name = ParseEnum(fields[0], eVfxNames(-1));
    effect.part = ParseEnum(fields[1], SparkingPartReactant(-1));
    return int(effect.name) >= 0 && int(effect.part) >= 0;
}

// `isOwn`: the sound depends on the size of this robot, otherwise on the size of its attacker.
struct HitSound {
    eVfxNames effect;
    const char* key;
    bool isOwn;
};
const HitSound hitSounds[] = {{eVfxNames::tiny_attack, "Tiny_Attack", false},
                              {eVfxNames::small_attack, "Small_Attack", false},
                              {eVfxNames::medium_attack, "Medium_Attack", false},
                              {eVfxNames::heavy_attack, "Heavy_Attack", false},
                              {eVfxNames::heavy_attack1, "Heavy_Attack_1", false},
                              {eVfxNames::super_heavy_attack, "Super_Heavy_Attack", false},
                              {eVfxNames::extreme_attack, "Extreme_Attack", false},
                              {eVfxNames::block_spark_2, "Block_Light", true},
                              {eVfxNames::block_spark_2_flip, "Block_Light", true},
                              {eVfxNames::block_spark_3, "Block_Heavy", true},
                              {eVfxNames::block_spark_3_flip, "Block_Heavy", true},
                              {eVfxNames::fall_impact_dust, "Fall_Impact_Dirt_Surface", true},
                              {eVfxNames::fall_impact, "Fall_Impact_Metal", true},
                              {eVfxNames::Small_Attack_1, "Small_Attack_1", false},
                              {eVfxNames::Medium_Attack_1, "Medium_Attack_1", false},
                              {eVfxNames::Super_Heavy_Attack_1, "Super_Heavy_Attack_1", false}};

const HitSound* SoundOf(eVfxNames effect) {
    for (const HitSound& sound : hitSounds)
        if (sound.effect == effect) return &sound;
    return nullptr;
}
void Play(const AnimationController& robot, const char* key, glm::vec3 place) {
    FightSoundEvents::OnPlayHitSound(robot.playerNum, robot.m_CharacterDetailsRef->m_eRobotSize, key, place);
}

}  // namespace

bool AnimationEvents::PlayEffect(const std::string& text, FightEffect& effect) {
    if (!ReadEffect(text, effect)) return false;
    effect.robot = animController.Get();
    FightEffectEvents::OnPlayVFX(effect);
    return true;
}

void AnimationEvents::PlayNormalVfx(const std::string& text) {
    FightEffect effect{.closeness = 0.95f};
    if (PlayEffect(text, effect)) PlaySoundEffect(effect.name);
}
void AnimationEvents::PlayNormalVfxOnSelf(const std::string& text) {
    FightEffect effect{.closeness = 0.95f};
    if (PlayEffect(text, effect)) PlaySoundEffectForNonAttackMove(effect.name);
}
void AnimationEvents::PlayNormalVfxWithOutSound(const std::string& text) {
    FightEffect effect{.closeness = 0.95f};
    PlayEffect(text, effect);
}
void AnimationEvents::PlayVfxWithIdentityRotation(const std::string& text) {
    FightEffect effect{.isTurnedWithRobot = false};
    if (PlayEffect(text, effect)) PlaySoundEffect(effect.name);
}
void AnimationEvents::PlayUniqueVfx(const std::string& text) {
    FightEffect effect{.isUnique = true};
    if (PlayEffect(text, effect)) PlaySoundEffect(effect.name);
}
void AnimationEvents::PlayTrailEffects(const std::string& text) {
    FightEffect effect{.closeness = 0.8f, .isSticky = true};
    PlayEffect(text, effect);
}

void AnimationEvents::PlayMirrorVfx(const std::string& text) {
    FightEffect effect{.closeness = 0.8f};
    if (!ReadEffect(text, effect)) return;
    eVfxNames named = effect.name;
    if (Opponent() && Opponent()->IsUserRobot()) effect.name = ParseEnum(std::string(NameOf(named)) + "_flip", named);
    effect.robot = animController.Get();
    FightEffectEvents::OnPlayVFX(effect);
    PlaySoundEffect(named);
}

void AnimationEvents::PlaySoundEffect(eVfxNames effect) {
    const HitSound* sound = SoundOf(effect);
    if (const AnimationController* robot = sound && !sound->isOwn ? Opponent().Get() : animController.Get();
        sound && robot)
        Play(*robot, sound->key, transform().Position());
    StopInitAudioOnReaction(animController->m_CharacterDetailsRef->m_eRobotSize);
}
void AnimationEvents::PlaySoundEffectForNonAttackMove(eVfxNames effect) {
    if (const HitSound* sound = SoundOf(effect)) Play(*animController, sound->key, transform().Position());
}

void AnimationEvents::StopInitAudioOnReaction(eRobotSize size) {
    for (const char* key : {"Aggressive_right_punch_activate", "Powerful_Hook_Windup", "Double_Uppercut_Init",
                            "Powerful_RightHook_Init", "Left_Hand_Movement", "Right_Hand_Movement"})
        FightSoundEvents::OnStopHitSound(animController->playerNum, size, key);
}
