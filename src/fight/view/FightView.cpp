#include <algorithm>

#include "core/CharacterTypes.h"
#include "core/ShowTypes.h"
#include "engine/input/Feedback.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "fight/arena/ArenaManager.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotTearing.h"
#include "fight/camera/GameCamera.h"
#include "fight/events/PanelGameCinematicEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "fight/vfx/EffectBook.h"
#include "fight/vfx/VFXManager.h"
#include "fight/vfx/ZELTVFXManager.h"
#include "fight/view/FightEye.h"
#include "fight/view/PostProcessingScriptable.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"

// In the strongest special move, a waiting team mate appears and strikes together with the last hit. It is only drawn,
// and changes nothing in the fight.
class SpecialGuestController : public Component {
public:
    void Created() override;
    void Update() override;

private:
    void OnStateChange(AnimationController* robot, CharacterState old, CharacterState now);
    void PlayGuest(AnimationController& performer, CharacterState special);
    void StopGuest();

    Ref<SceneObject> guest_;
    Ref<AnimationController> performer_;
    float strikesAt_ = 0;  // when the team mate strikes: seconds from the start of the performer's clip
    bool hasStruck_ = false;
};

namespace {

constexpr const char* Strike = "PowerfulRightHook_action";
constexpr CharacterState BlowState = CharacterState::PowerfulRightHook;

const ZELTTagPlayer* MateOf(const AnimationController& robot) {
    const ZELTTagManager& teams = Fight::Current().teams;
    const ZELTTagTeam* team = robot.IsUserRobot() ? teams.PlayerTagTeam() : teams.OpponentTagTeam();
    if (!team) return nullptr;
    for (auto& mate : team->PlayerList())
        if (mate->ControlScript() != &robot && mate->IsAlive()) return mate.get();
    return nullptr;
}

float LastBlowOf(const AnimationController& performer, CharacterState special) {
    const ZELTDeckObject* move = performer.robotConfiguration->m_CurrentDeck.Find(special);
    if (!move || !move->m_ReactionStateInfo) return 0;
    float last = 0;
    auto& moves = FightTables::Current().m_MoveDataCollection;
    if (const ZELTMoveData* taken = moves->GetMoveDataByName(move->m_ReactionStateInfo->m_MoveName))
        for (const AnimationEventDetail& event : taken->m_EventList)
            if (event.eventName == "SpecialMoveDamage") last = std::max(last, event.eventTime);
    return last;
}

}  // namespace

void SpecialGuestController::Created() {
    AnimationController::OnStateChangeEvent.Add(this, &SpecialGuestController::OnStateChange);
}

void SpecialGuestController::OnStateChange(AnimationController* robot, CharacterState, CharacterState now) {
    if (now == CharacterState::SpecialMove3) PlayGuest(*robot, now);
    else if (robot == performer_.Get()) StopGuest();
}

void SpecialGuestController::PlayGuest(AnimationController& performer, CharacterState special) {
    const ZELTTagPlayer* mate = MateOf(performer);
    float last = LastBlowOf(performer, special);
    if (!mate || last <= 0 || Renderer::GetQuality() == Renderer::Quality::Low) return;
    StopGuest();
    float side = performer.IsUserRobot() ? 1.0f : -1.0f;
    glm::vec3 victim = performer.Opponent()->transform().Position();
    SceneObject* guest = SceneObject::New("Guest");
    auto* body = guest->Add<RobotBody>(mate->m_charDetail->Look());
    float away = 0.45f * body->Look().height;
    guest->transform.SetPosition(victim + glm::vec3(side * away, 0, 0.8f));
    guest->transform.SetAngles({0, side * -100, 0});
    body->SetMirrored(performer.IsUserRobot());
    body->Play("InfightTaunt");
    guest_ = guest, performer_ = &performer, hasStruck_ = false;
    strikesAt_ = last - (performer.Info(BlowState) ? performer.Info(BlowState)->hitFrameTime : 0);
}

void SpecialGuestController::StopGuest() {
    if (guest_) Destroy(guest_.Get());
    guest_ = nullptr, performer_ = nullptr;
}

void SpecialGuestController::Update() {
    if (!guest_ || !performer_ || hasStruck_) return;
    if (performer_->myMoveSet->GetCurrentAnimationTime() < strikesAt_) return;
    hasStruck_ = true;
    guest_->Get<RobotBody>()->Play(Strike);
}

// Makes a fight visible. It only exists while a window is open.
class FightView : public Component {
public:
    void Created() override;
    void Update() override;

    static void BuildBody(RobotConfig& robot);

private:
    void OnPlayVFX(const FightEffect& effect);
    void Play(const FightEffect& effect);
    void BurstLate(const FightEffect& effect);
    void OnLastBlow(AnimationController* beaten, float seconds);
};

namespace {

// How much an effect moves the camera, excites the crowd and lights up the robot.
struct Weight {
    float shake, punch, cheer, flash;
};
Weight WeightOf(eVfxNames effect) {
    using enum eVfxNames;
    switch (effect) {
        case tiny_attack:
        case small_attack:
        case Small_Attack_1:
            return {0.02f, 0, 0.05f, 0.12f};
        case medium_attack:
        case Medium_Attack_1:
            return {0.05f, 0.8f, 0.12f, 0.14f};
        case heavy_attack:
        case heavy_attack1:
            return {0.11f, 2, 0.28f, 0.2f};
        case super_heavy_attack:
        case extreme_attack:
        case Super_Heavy_Attack_1:
            return {0.18f, 3.5f, 0.5f, 0.26f};
        case fall_impact:
        case fall_impact_dust:
        case fall_impact_dust_1:
            return {0.14f, 0, 0.3f, 0};
        case block_spark_2:
        case block_spark_3:
        case block_spark_2_flip:
        case block_spark_3_flip:
            return {0.025f, 0, 0.03f, 0.02f};
        default:
            return {0, 0, 0, 0};
    }
}

// A mirrored robot strikes with its other hand.
SparkingPartReactant OtherSide(SparkingPartReactant part) {
    using enum SparkingPartReactant;
    if (part < LeftKnee) return part;
    return SparkingPartReactant(((int(part) - int(LeftKnee)) ^ 1) + int(LeftKnee));
}

eRipOff PartAt(SparkingPartReactant joint) {
    using enum SparkingPartReactant;
    return joint == LeftHand    ? eRipOff::LeftHand
           : joint == RightHand ? eRipOff::RightHand
           : joint == LeftFoot  ? eRipOff::LeftLeg
           : joint == RightFoot ? eRipOff::RightLeg
                                : eRipOff::Head;
}

// The effect of a hit is where the fist has touched the body.
glm::vec3 PlaceOf(const FightEffect& effect, AnimationEvents& events, SparkingPartReactant part) {
    AnimationController& robot = *effect.robot;
    AnimationController* other = robot.Opponent().Get();
    auto* body = other && robot.blows.IsStoppedByBlow() && other->IsInOffense() ? other->Get<RobotBody>() : nullptr;
    auto* eye = FightEye::Current();
    if (!eye || !body || body->Contact() == glm::vec3(0)) return events.GetPosition(part, effect.closeness);
    return glm::mix(eye->transform().Position(), body->Contact(), effect.closeness);
}

bool IsLastBlow(const AnimationController& beaten) {
    const AnimationController* other = beaten.Opponent().Get();
    return beaten.IsCharacterDead() && other && (other->IsInOffense() || other->IsInSpecialMoveSuccess());
}

// Once a robot is beaten, effects appear further back, so that they hide less of the faces.
glm::vec3 Behind(const AnimationController& robot, glm::vec3 place) {
    auto* eye = FightEye::Current();
    auto* other = robot.Opponent().Get();
    if (!eye || !(robot.IsCharacterDead() || (other && other->IsCharacterDead()))) return place;
    return place + glm::normalize(place - eye->transform().Position()) * 0.35f;
}

void FrameRobots(GameCamera& camera, float tallest) {
    camera.yOffset = 0.30f + tallest * 0.36f;
    camera.rMin = 0.9f + tallest * 1.29f;
    camera.rMax = camera.rMin + 3.6f;
}

void SetUpCamera(GameCamera& camera) {
    camera.Theta_Deg = -90, camera.Phi_Deg = 5;
    camera.distFactor = 0.5f;
    camera.dMin = 1.2f, camera.dMax = 6;
    FrameRobots(camera, 2.4f);
    camera.movementSpeed = 4.5f, camera.offsetSpeed = 6;
    camera.Init();
    camera.Snap();
}

const char* FurnitureOf(const Fight& fight) {
    if (const char* own = fight.rules.Furniture()) return own;
    return fight.setup.show == eShowType::PUMPKIN_NIGHT ? "Satchel"
           : fight.setup.show == eShowType::SNOW_CUP    ? "Belt"
                                                        : nullptr;
}

void DressScene(const std::string& scene, LoadMode) {
    if (!Window::IsOpen() || !Resources::Has<Resources::TextAsset>("arenas/" + scene)) return;
    SceneObject* stage = SceneObject::New("Stage", FindObject("RequiredObjects"));
    auto* arena = stage->Add<ArenaStage>(scene);
    if (const char* furniture = FurnitureOf(Fight::Current())) arena->Furnish(furniture);
    stage->Add<ZELTVFXManager>();
    stage->Add<VFXManager>();
    stage->Add<FightView>();
    stage->Add<ArenaManager>();
    stage->Add<SpecialGuestController>();
    SceneObject* eye = SceneObject::New("Eye", stage);
    eye->Add<engine::Camera>();
    eye->Add<PostProcessingScriptable>();
    eye->Add<FightEye>();
    ArenaManager::AttachCharacterLight(*eye);
    if (auto* camera = FindFirst<GameCamera>()) SetUpCamera(*camera);
}

const bool installed = [] {
    Scenes::OnLoaded.Add(DressScene);
    NormalRobotConfig::buildBody = FightView::BuildBody;
    return true;
}();

}  // namespace

void FightView::BuildBody(RobotConfig& robot) {
    if (!installed || !Window::IsOpen()) return;
    auto* body = robot.Torso->Add<RobotBody>(robot.RobotInformation()->Look());
    bool isPlayer = robot.m_ePlayerType == eRobotType::USER_ROBOT;
    body->SetMirrored(!isPlayer);
    body->SetSide(isPlayer ? Color{1, 0.77f, 0.2f} : Color{1, 0.35f, 0.29f});
    auto& model = *robot.Torso->Add<QuickCharacterController>();
    model.m_isPlayer = isPlayer;
    model.Reset();
    model.m_BlobShadowFootL = robot.Torso->FindChild("ShadowBlobLFoot");
    model.m_BlobShadowFootR = robot.Torso->FindChild("ShadowBlobRFoot");
    robot.m_charController = &model;
}

void FightView::Created() {
    FightEffectEvents::OnPlayVFX.Add(this, &FightView::OnPlayVFX);
    FightEffectEvents::OnLastBlow.Add(this, &FightView::OnLastBlow);
}

namespace {

// A robot with little health left smokes, but a beaten one doesn't.
void ShowDamage(RobotBody& body, float health) {
    constexpr const char* name = "damage_smoke";
    SceneObject* chest = body.Joint(RobotSkeleton::Spine2);
    SceneObject* smoke = chest ? chest->FindChild(name) : nullptr;
    bool smokes = health < 0.3f && health > 0;
    if (smoke) smoke->SetActive(smokes);
    if (smoke || !smokes || !chest) return;
    smoke = EffectBook::Get().Build(name, chest);
    smoke->transform.SetLocalPosition({0, body.Look().height * 0.1f, -body.Look().height * 0.06f});
    smoke->transform.SetLocalAngles({-90, 0, 0});
    smoke->SetActive(true);
}

void TouchRopes(RobotBody& body) {
    ArenaStage* stage = ArenaStage::Current();
    for (int bone : {RobotSkeleton::Pelvis, RobotSkeleton::Spine2, RobotSkeleton::Head})
        if (SceneObject* joint = stage ? body.Joint(bone) : nullptr)
            stage->TouchRopes(joint->transform.Position(), body.Look().height * 0.12f);
}

}  // namespace

void FightView::Update() {
    float tallest = 0;
    for (RobotBody* body : FindAll<RobotBody>()) {
        tallest = std::max(tallest, body->Look().height);
        TouchRopes(*body);
        if (auto* health = body->Get<ZELTHealthManager>()) {
            body->SetHealth(health->FactorHealth());
            ShowDamage(*body, health->FactorHealth());
        }
    }
    auto* camera = tallest > 0 ? FindFirst<GameCamera>() : nullptr;
    if (camera && !camera->bIsSpecificRadius) FrameRobots(*camera, tallest);
}

static void Shake(float strength) {
    using enum Feedback::Type;
    if (strength > 0) Feedback::Trigger(strength > 0.1f ? ImpactHeavy : strength > 0.04f ? ImpactMedium : ImpactLight);
}

void FightView::OnPlayVFX(const FightEffect& effect) {
    if (!effect.robot || !effect.robot->Get<AnimationEvents>() || !ZELTVFXManager::Instance()) return;
    Weight weight = WeightOf(effect.name);
    if (weight.flash > 0 && IsLastBlow(*effect.robot)) return BurstLate(effect);
    // A hit bends the robot within two frames. The sparks wait for that, because the fist moves along with it.
    constexpr float bent = 2.5f * Time::FrameSeconds;
    if (weight.flash > 0 && effect.robot->blows.IsStoppedByBlow() && effect.robot->IsInAttackReaction())
        CallLater("Sparks", bent, [this, effect, robot = Ref<AnimationController>(effect.robot)] {
            if (robot) Play(effect);
        });
    else Play(effect);
    Shake(weight.shake);
    if (auto* eye = FightEye::Current()) {
        eye->Shake(weight.shake), eye->Punch(weight.punch);
        if (weight.shake > 0.15f) eye->Distort(weight.shake * 1.5f, 0.1f);
    }
    if (auto* stage = ArenaStage::Current()) stage->Excite(weight.cheer), stage->ShakeRopes(weight.shake * 0.4f);
    auto* body = effect.robot->Get<RobotBody>();
    if (body && weight.flash > 0) body->Flash(Color{1, 0.9f, 0.75f, weight.flash * 0.15f}, 0.1f);
}

void FightView::Play(const FightEffect& effect) {
    auto& events = *effect.robot->Get<AnimationEvents>();
    auto* body = effect.robot->Get<RobotBody>();
    SparkingPartReactant part = body && body->IsMirrored() ? OtherSide(effect.part) : effect.part;
    glm::quat turn = effect.isTurnedWithRobot ? effect.robot->transform().Rotation() : glm::quat(1, 0, 0, 0);
    glm::vec3 place = Behind(*effect.robot, PlaceOf(effect, events, part));
    ZELTVFXManager::Instance()->PlayVFX(effect.name, events.GetTransformForSparkEffect(part), place, turn,
                                        effect.isSticky, ZELTVFXManager::OwnKillTime, effect.isUnique);
    if (effect.name == eVfxNames::ripoff_short_circuit) RobotTearing::TearOff(*effect.robot, PartAt(part));
}

// The effect of the hit that decides the fight appears a moment later, where the fist then touches the robot.
void FightView::BurstLate(const FightEffect& effect) {
    CallLater("Burst", 0.02f, [this, beaten = effect.robot] {
        Shake(WeightOf(eVfxNames::super_heavy_attack).shake);
        auto* other = beaten->Opponent()->Get<RobotBody>();
        ZELTVFXManager::Instance()->PlayVFX(eVfxNames::super_heavy_attack, nullptr, Behind(*beaten, other->Contact()),
                                            {1, 0, 0, 0});
    });
}

static std::string_view KindOf(CharacterState blow) {
    using enum CharacterState;
    if (States::IsOneOf(blow, LeftUppercut, DoubleUppercut)) return "up";
    if (States::IsOneOf(blow, RightHook, PowerfulRightHook, RightLowercut)) return "hook";
    return States::IsOneOf(blow, PowerfulTurbo, AggressiveRightPunch) || States::IsSpecial(blow) ? "leap" : "";
}

void FightView::OnLastBlow(AnimationController* beaten, float) {
    constexpr float held = 1.0f;
    AnimationController& winner = *beaten->Opponent();
    auto *strikes = winner.Get<RobotBody>(), *falls = beaten->Get<RobotBody>();
    PanelGameCinematicEvents::OnHideCinematicEvent(true);
    float last = LastBlowOf(winner, winner.state);
    bool isLying = beaten->IsInSpecialMoveReaction() && beaten->mechanimanimState->secondsPlayed > last + 0.3f;
    if (isLying) return;  // the last hit of the special move is already over
    if (auto* eye = FightEye::Current(); eye && strikes && falls)
        eye->ShowLastBlow(*strikes, *falls, KindOf(beaten->ending.BeatenBy()), held);
}
