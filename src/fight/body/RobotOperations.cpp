// Operations that a robot's animation clips can call.
#include <cmath>
#include <glm/glm.hpp>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/ModifierController.h"
#include "fight/body/PartClips.h"
#include "fight/body/PartTemplate.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotSkeleton.h"
#include "fight/body/RobotTearing.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/AnimationInfo.h"
#include "fight/fighter/ModifierManager.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/vfx/EffectBook.h"
#include "fight/vfx/PooledEffect.h"
#include "fight/vfx/ZELTVFXManager.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"

namespace {

using Events = AnimationEvents;
constexpr float BeforeThePart = 0.8f;  // the effect's place on the way from the camera to the part of the body

void Sound(const Events& events, const char* key) {
    FightSoundEvents::OnPlaySoundAt(events.animController->playerNum, key, events.transform().Position());
}

template <class Call>
bool Add(std::string_view name, Call call) {
    return Events::AddOperation(name, [call](Events& events, const std::string& text) {
        if (events.animController) call(events, text);
    });
}

class PassingEffect : public PooledEffect {
public:
    void Play(float seconds) { Run(seconds); }

private:
    void Expire() override { Destroy(&Object()); }
};

void ShowOnce(Events& events, std::string_view effect, SparkingPartReactant part, bool attached, float seconds = 0,
              bool isTurnedWithRobot = true) {
    const EffectBook::Effect* known = EffectBook::Get().Find(effect);
    SceneObject* at = events.GetTransformForSparkEffect(part);
    if (!known || !at || !ZELTVFXManager::Instance()) return;
    SceneObject* shown = EffectBook::Get().Build(effect, &ZELTVFXManager::Instance()->Object());
    shown->transform.SetPosition(events.GetPosition(part, BeforeThePart));
    if (isTurnedWithRobot) shown->transform.SetRotation(events.transform().Rotation());
    if (attached) {
        shown->SetParent(at);
        shown->transform.SetLocalPosition({0, 0, 0});
    }
    shown->Add<PassingEffect>()->Play(seconds > 0 ? seconds : std::max(known->Length(), 1.0f));
}

struct OwnEffect {
    const char *operation, *effect;
    bool attached;
    const char* sound = nullptr;
};
constexpr OwnEffect OwnEffects[] = {{"SmallParticleDamage", "damage_spark", true},
                                    {"MediumParticleDamage", "short_circuit", true},
                                    {"ForwardDash", "dash", true},
                                    {"BackwardDash", "dash", true},
                                    {"FartingExplosion", "gas_explosion", true},
                                    {"Farting", "gas", true, "Farting_Sfx"},
                                    {"Heart", "hearts", true},
                                    {"ColorBlastExplosion", "color_blast", true, "Color_Blast_Sfx"},
                                    {"PulzanoSp3", "pulse", false},
                                    {"ObskarVFX", "shadow_burst", false}};

const bool ownEffects = [] {
    for (const OwnEffect& own : OwnEffects)
        Add(own.operation, [own](Events& events, const std::string& text) {
            auto part = ParseEnum(text, SparkingPartReactant::None);
            if (part == SparkingPartReactant::None) return;
            ShowOnce(events, own.effect, part, own.attached);
            if (own.sound) FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, own.sound, false, 0);
        });
    Add("BlueSparkEffect", [](Events& events, const std::string& text) {
        const AnimationController* other = events.Opponent().Get();
        if (!other || events.animController->GetState() != States::ReactionTo(other->GetState())) return;
        auto part = ParseEnum(text, SparkingPartReactant::None);
        if (part == SparkingPartReactant::None) return;
        ShowOnce(events, "blue_spark", part, false, 0, false);
        Sound(events, "Heavy_Attack");
    });
    return Add("ExplosionEffect", [](Events& events, const std::string& text) {
        auto fields = Split(text, '~');
        auto part = fields.size() < 2 ? SparkingPartReactant::None : ParseEnum(fields[0], SparkingPartReactant::None);
        if (part == SparkingPartReactant::None) return;
        ShowOnce(events, "explosion", part, false, ParseFloat(fields[1]), false);
        Sound(events, "Heavy_Attack");
    });
}();

void SwitchFlame(const Ref<SceneObject>& part, bool on) {
    SceneObject* point = part ? part->FindChild("Flame") : nullptr;
    if (!point) return;
    SceneObject* fire = point->FindChild("fire_jet");
    if (!fire && on) fire = EffectBook::Get().Build("fire_jet", point);
    if (fire) fire->SetActive(on);
}

const bool flames = [] {
    for (bool on : {true, false}) {
        std::string begin = on ? "Enable" : "Disable";
        Add(begin + "WyrmoFireEffect", [on](Events& events, const std::string&) { SwitchFlame(events.Head, on); });
        Add(begin + "HandFireEffect", [on](Events& events, const std::string&) {
            SwitchFlame(events.RightHand, on), SwitchFlame(events.LeftHand, on);
        });
    }
    return true;
}();

class Rocket : public Component {
public:
    Rocket(float speed, float seconds) : speed_(speed), left_(seconds) {}
    void Update() override {
        transform().SetPosition(transform().Position() + transform().Forward() * speed_ * Time::Delta());
        if ((left_ -= Time::Delta()) <= 0) Destroy(&Object());
    }

private:
    float speed_, left_;
};

// "unused~seconds~speed~part": the rocket flies from the point "Weapon" of the left arm to this part of the opponent.
const bool rockets = Add("ShootRocket", [](Events& events, const std::string& text) {
    auto fields = Split(text, '~');
    const RobotConfig* robot = events.animController->robotConfiguration;
    if (fields.size() < 4 || !robot || !robot->L_Arm || !events.Opponent() || !ZELTVFXManager::Instance()) return;
    SceneObject* from = robot->L_Arm->FindChild("Weapon");
    SceneObject* target = events.Opponent()->Get<AnimationEvents>()->GetTransformForSparkEffect(
        ParseEnum(fields[3], SparkingPartReactant::None));
    SceneObject* rocket = from && target ? PartTemplate::Build("06_RobotAssets/Animations/Weapons/Rocket") : nullptr;
    if (!rocket) return;
    rocket->transform.SetPosition(from->transform.Position());
    rocket->transform.LookAt(target->transform.Position());
    if (SceneObject* tail = EffectBook::Get().Build("rocket_tail", rocket)) tail->SetActive(true);
    rocket->Add<Rocket>(ParseFloat(fields[2]), ParseFloat(fields[1]));
});

// A tomb can stand in the ring during a robot's intro or victory.
constexpr const char* TombName = "Tomb";
SceneObject* ShowTomb(Events& events, const std::string& clip) {
    const std::string& robot = events.animController->CharacterDetailsRef()->m_prefabName;
    if (!ZELTVFXManager::Instance()) return nullptr;
    SceneObject* tomb = PartTemplate::Build("06_RobotAssets/Animations/Tombs/" + robot + "_" + clip);
    if (!tomb) return nullptr;
    tomb->name = TombName + std::to_string(events.animController->playerNum);
    tomb->transform.SetPosition(events.transform().Position());
    tomb->transform.SetRotation(events.transform().Rotation());
    tomb->GetInChildren<PartClips>()->Play("default");
    return tomb;
}
class WinnersTomb : public Component {
public:
    explicit WinnersTomb(Ref<AnimationController> winner) : winner_(std::move(winner)) {}
    void Update() override {
        if (!winner_ || !States::IsVictory(winner_->GetState())) Destroy(&Object());
    }

private:
    Ref<AnimationController> winner_;
};
SceneObject* Tomb(Events& events) { return FindObject(TombName + std::to_string(events.animController->playerNum)); }

const bool tombs = Add("PlayTombAnimation",
                       [](Events& events, const std::string&) {
                           if (!Tomb(events)) ShowTomb(events, "intro");
                       }) &&
                   Add("DestroyTombStone", [](Events& events, const std::string&) { Destroy(Tomb(events)); }) &&
                   Add("PlayMolgarWinAnimation", [](Events& events, const std::string&) {
                       if (SceneObject* tomb = ShowTomb(events, "win"))
                           tomb->Add<WinnersTomb>(Ref<AnimationController>(events.animController));
                   });

// On a mirrored robot, the arm or leg of the other side comes off, because it looks like the named one.
eRipOff Seen(const Events& events, eRipOff part) {
    auto* body = events.Get<RobotBody>();
    if (part == eRipOff::Head || !body || !body->IsMirrored()) return part;
    return eRipOff(((int(part) - 1) ^ 1) + 1);
}

const bool tearing = [] {
    for (auto [name, part] :
         {std::pair("RipOffHead", eRipOff::Head), std::pair("RipOffLeftArm", eRipOff::LeftHand),
          std::pair("RipOffRightArm", eRipOff::RightHand), std::pair("RipOffLeftLeg", eRipOff::LeftLeg),
          std::pair("RipOffRightLeg", eRipOff::RightLeg)})
        Add(name, [part](Events& events, const std::string&) {
            RobotTearing::TearOff(*events.animController, Seen(events, part));
        });
    return true;
}();

std::string WeaponName(Events& events, const std::string& text) {
    return events.animController->CharacterDetailsRef()->m_prefabName + "_" + text;
}

template <class Call>
bool AddModel(std::string_view name, Call call) {
    return Add(name, [call](Events& events, const std::string& text) {
        auto* model = events.Get<QuickCharacterController>();
        bool isDrawn = model && !model->m_weaponNodes.empty();
        if (isDrawn && !text.empty()) call(events, *model, text);
    });
}

const bool weapons =
    AddModel("TriggerWeaponAnimation",
             [](Events& e, QuickCharacterController& model, const std::string& text) {
                 model.EnableWeapon(WeaponName(e, text), e.animController->m_mirror == 1, {});
             }) &&
    AddModel("DisableWeaponAnimation", [](Events& e, QuickCharacterController& model,
                                          const std::string& text) { model.DisableWeapon(WeaponName(e, text)); }) &&
    AddModel("TriggerHeadRipOffAnimation",
             [](Events&, QuickCharacterController& model, const std::string& text) {
                 model.StartRipOffAnimation(text, eRipOff::Head);
             }) &&
    AddModel("TriggerHandRipOffAnimation",
             [](Events&, QuickCharacterController& model, const std::string& text) {
                 model.StartRipOffAnimation(text, eRipOff::RightHand);
             }) &&
    AddModel("EnableRipOffAnimationMesh", [](Events&, QuickCharacterController& model,
                                             const std::string& text) { model.EnableRipOffBodyPart(text); }) &&
    AddModel("DisableRipOffAnimation",
             [](Events&, QuickCharacterController& model, const std::string& text) { model.DisableWeapon(text); });

// The prop that a clip names. The name may begin with a small letter.
eModifierTypes TypeOf(Events& events, std::string name) {
    if (!name.empty()) name[0] = char(std::toupper(static_cast<unsigned char>(name[0])));
    if (events.animController->IsUserRobot()) name += "_player";
    return ParseEnum(name, eModifierTypes::NONE);
}

float SpawnX(Events& events, CharacterState state) {
    const AnimationInfo* info = events.animController->Info(state);
    return info ? info->spawnPositionX : 0;
}

// A prop that a robot holds between both hands, such as a champion's belt.
class HeldUp : public Component {
public:
    void Follow(const RobotBody& body) { body_ = &body; }
    void LateUpdate() override {
        if (!body_) return;
        glm::vec3 left = Fist(RobotSkeleton::LHand), right = Fist(RobotSkeleton::RHand);
        glm::vec3 line = right - left;
        transform().SetPosition(OverHead(BeforeChest((left + right) * 0.5f), std::min(left.y, right.y)));
        transform().SetRotation(glm::angleAxis(std::atan2(-line.z, line.x), glm::vec3(0, 1, 0)) *
                                glm::angleAxis(std::atan2(line.y, std::hypot(line.x, line.z)), glm::vec3(0, 0, 1)));
        transform().SetLocalScale(glm::vec3(std::clamp(glm::length(line), 0.7f, 1.8f)));
    }

private:
    glm::vec3 Fist(int hand) const {
        return body_->Joint(hand)->transform.ToWorld({0, -0.5f * body_->Look().Depth(hand), 0});
    }

    // In front of the chest, because the line between both fists can go through the body if one fist is low.
    glm::vec3 BeforeChest(glm::vec3 place) const {
        // `Thick` is in metres. `Low` and `High` are heights above the chest, as shares of the robot's height.
        constexpr float Thick = 0.07f, Low = 0.12f, High = 0.25f;
        const Transform& chest = body_->Joint(RobotSkeleton::Spine2)->transform;
        glm::vec3 off = place - chest.Position(), front = chest.Forward();
        float before = body_->Look().Depth(RobotSkeleton::Spine2) + Thick - glm::dot(off, front);
        float isThere = 1 - glm::smoothstep(Low, High, off.y / body_->Look().height);
        return place + front * std::max(before, 0.0f) * isThere;
    }

    // Over the head, because a robot with short arms would hold a raised prop before its eyes.
    glm::vec3 OverHead(glm::vec3 place, float hands) const {
        const float head = body_->Joint(RobotSkeleton::Head)->transform.Position().y, tall = body_->Look().height;
        const float isUp = glm::smoothstep(0.02f, 0.12f, (hands - head) / tall);
        place.y += std::max(head + 0.27f * tall - place.y, 0.0f) * isUp;
        return place;
    }

    Ref<const RobotBody> body_;
};

void Start(Events& events, eModifierTypes type, float x, float turn, bool ownMaterial) {
    auto* props = ModifierManager::Instance();
    if (type == eModifierTypes::NONE || !props) return;
    ModifierState clip;
    clip.m_state = eModifierState::Clip_1;
    ModifierObject object{type, {clip}, {x, 0, 0}, {0, turn, 0}};
    props->SetModifier(object, clip, events.animController.Get(), ownMaterial);
}
void Stop(Events& events, eModifierTypes type, bool ownMaterial) {
    auto* props = ModifierManager::Instance();
    if (type == eModifierTypes::NONE || !props) return;
    ModifierState disable;
    disable.m_state = eModifierState::DISABLE;
    props->SetModifier(type, disable, events.animController.Get(), ownMaterial);
}

template <class Call>
bool AddProp(std::string_view name, Call call) {
    return Add(name, [call](Events& events, const std::string& text) {
        if (!text.empty()) call(events, text);
    });
}

const bool props =
    AddProp("StartModifierAnimation",
            [](Events& e, const std::string& text) {
                float away = e.animController->IsUserRobot() ? -90.0f : 90.0f;
                Start(e, TypeOf(e, text), -SpawnX(e, CharacterState::RipOff), away, false);
            }) &&
    AddProp("StopModifierAnimation", [](Events& e, const std::string& text) { Stop(e, TypeOf(e, text), false); }) &&
    AddProp("StartModifierWeaponAnimation",
            [](Events& e, const std::string& text) {
                Start(e, TypeOf(e, WeaponName(e, text)), SpawnX(e, e.animController->GetState()), 90, true);
            }) &&
    AddProp("StopModifierWeaponAnimation",
            [](Events& e, const std::string& text) { Stop(e, TypeOf(e, WeaponName(e, text)), true); }) &&
    AddProp("PlayModifierAnimation", [](Events& e, const std::string& text) {
        auto type = ParseEnum(text, eModifierTypes::NONE);
        Start(e, type, 0, e.animController->IsUserRobot() ? 0.0f : 180.0f, true);
        SceneObject* prop = ModifierManager::Instance() ? ModifierManager::Instance()->GetModifier(type) : nullptr;
        auto* body = e.Get<RobotBody>();
        if (prop && body) prop->GetOrAdd<HeldUp>()->Follow(*body);
        RobotTearing::LetGo();
        if (auto* stage = ArenaStage::Current()) stage->TakeBelt();
    });

bool AddPoint(std::string_view name, SceneObject* (*find)(Events&, const std::string&), bool unique,
              const char* sound = nullptr) {
    return Add(name, [find, unique, sound](Events& events, const std::string& text) {
        auto fields = Split(text, '|');
        auto* effects = ZELTVFXManager::Instance();
        if (fields.size() != 2 || !effects) return;
        SceneObject* point = find(events, fields[1]);
        auto effect = ParseEnum(fields[0], eVfxNames::none);
        if (!point || effect == eVfxNames::none) return;
        Log::Debug("Fight", "effect {} at {}", fields[0], fields[1]);
        effects->PlayVFX(effect, point, point->transform.Position(), events.transform().Rotation(), true,
                         ZELTVFXManager::OwnKillTime, unique);
        if (sound) Sound(events, sound);
    });
}
SceneObject* PropPoint(Events& events, const std::string& name, const char* point) {
    auto* props = ModifierManager::Instance();
    SceneObject* prop = props ? props->GetModifier(TypeOf(events, name)) : nullptr;
    return prop ? prop->FindChild(point) : nullptr;
}
SceneObject* OnRobot(Events& events, const std::string& name) { return events.Object().FindChild(name); }

const bool points =
    AddPoint("PlayVfxOnWeapons", OnRobot, false) && AddPoint("PlayRipOffVFX", OnRobot, true, "RipOff_Short_Circuit") &&
    AddPoint(
        "PlayRipOffVFXOnWeaponModifier",
        [](Events& e, const std::string& name) { return PropPoint(e, WeaponName(e, name), "WeaponPoint0"); }, true) &&
    AddPoint(
        "PlayRipOffVFXOnModifier",
        [](Events& e, const std::string& name) { return PropPoint(e, name, "FX_Ripoff_pointer"); }, true);

}  // namespace
