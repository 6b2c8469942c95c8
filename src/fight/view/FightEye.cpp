#include "fight/view/FightEye.h"

#include <glm/glm.hpp>

#include "engine/input/Feedback.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/arena/ArenaStage.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/camera/ArenaSpecialCamera.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/KnockOutShot.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/match/GameStateMachine.h"
#include "fight/view/PostProcessingScriptable.h"
#include "ui/settings/QualityLevel.h"

namespace {

Ref<FightEye> current;

struct Path {
    eSpCameraState state;
    float seconds;
    glm::vec3 from, to;  // the camera's start and end: degrees around the robots (0: from the side), height, distance
    float look;          // height of the point at which the camera looks, as a share of the robots' height
    float view;          // the camera's field of view, in degrees
};
// How far from the ring's middle the camera may be, in metres. Further out, the ropes would be in the picture.
constexpr float BetweenRopes = RingHalfLength + 0.4f;
constexpr Path Paths[] = {{eSpCameraState::Intro, 2.2f, {-34, 0.5f, 2.7f}, {12, 1.2f, 3.3f}, 0.68f, 42},
                          {eSpCameraState::SpecialMove1, 2.6f, {-26, 1.0f, 2.8f}, {24, 1.4f, 3.0f}, 0.53f, 40},
                          {eSpCameraState::SpecialMove2, 2.8f, {30, 1.6f, 3.0f}, {-28, 0.7f, 2.7f}, 0.53f, 40},
                          {eSpCameraState::SpecialMove3, 3.0f, {-44, 0.6f, 2.7f}, {36, 1.7f, 3.3f}, 0.55f, 42},
                          {eSpCameraState::RipOff, 4.0f, {-30, 0.9f, 2.9f}, {30, 1.3f, 4.6f}, 0.58f, 40},
                          {eSpCameraState::Pin, 5.0f, {-22, 1.5f, 2.9f}, {8, 1.1f, 2.5f}, 0.25f, 40},
                          {eSpCameraState::Ladder, 6.0f, {12, 1.5f, 3.0f}, {26, 1.8f, 3.2f}, 0.78f, 44}};

const Path* PathOf(eSpCameraState state) {
    for (const Path& path : Paths)
        if (path.state == state) return &path;
    return nullptr;
}

// A robot that has fallen lies beside the position of its object.
glm::vec3 MiddleOf(const SceneObject& robot) {
    auto* body = robot.Get<RobotBody>();
    return body ? body->Joint(RobotSkeleton::Spine1)->transform.Position() : robot.transform.Position();
}

}  // namespace

FightEye* FightEye::Current() { return current.Get(); }
void FightEye::Created() { current = this; }
void FightEye::Shake(float strength) {
    if (Feedback::IsOn()) shake_ = std::max(shake_, strength);
}
void FightEye::Punch(float degrees) {
    if (Feedback::IsOn()) punch_ = std::max(punch_, degrees);
}

void FightEye::ShowLastBlow(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds) {
    blow_ = KnockOutShot::Show(winner, beaten, kind, seconds, engine::Camera::WindowShape());
    blow_.eye -= beaten.transform().Position();
    beaten_ = &beaten.Object(), blowTill_ = Time::Unscaled() + seconds;
}

bool FightEye::ShowsLastBlow() const { return Time::Unscaled() < blowTill_; }

void FightEye::LookAtBlow() {
    constexpr float leaves = 0.5f;
    auto left = float(blowTill_ - Time::Unscaled());
    auto* lens = Get<engine::Camera>();
    if (left < -leaves || !lens || !beaten_) return;
    float share = glm::smoothstep(-leaves, 0.0f, left);
    glm::vec3 eye = beaten_->transform.Position() + blow_.eye + blow_.turn * glm::vec3(0, 0, 0.08f * (1 - left));
    transform().SetPosition(glm::mix(transform().Position(), eye, share));
    transform().SetRotation(glm::slerp(transform().Rotation(), blow_.turn, share));
    lens->fieldOfView = glm::mix(lens->fieldOfView, blow_.view, share);
}

const BodiesSeen* FightEye::RobotsInPicture() {
    constexpr float Apart = 0.1f;  // metres between the points that are checked
    auto* game = FindFirst<GameCamera>();
    auto *first = game && game->Robot1 ? game->Robot1->Get<RobotBody>() : nullptr,
         *second = game && game->Robot2 ? game->Robot2->Get<RobotBody>() : nullptr;
    auto* lens = Get<engine::Camera>();
    if (!first || !second || !lens) return nullptr;
    const bool isOther = !seen_ || seenRobots_.first != first || seenRobots_.second != second;
    if (isOther) seen_ = std::make_unique<BodiesSeen>(*first, second, Apart), seenRobots_ = {first, second};
    if (std::exchange(seenAt_, Time::FrameCount()) == Time::FrameCount() && !isOther) return seen_.get();
    seen_->Refresh();
    seen_->From({transform().Position(), transform().Rotation(), lens->fieldOfView, engine::Camera::WindowShape()});
    return seen_.get();
}

glm::vec3 FightEye::RoomFor(glm::vec2 size) {
    const glm::vec2 half(540 * engine::Camera::WindowShape(), 540);
    const BodiesSeen* robots = RobotsInPicture();
    if (!robots) return {0, -435, 1};
    const KnockOutShot::Room room = KnockOutShot::RoomFor(*robots, size / half);
    return {room.place * half, room.scale};
}

void FightEye::Distort(float amount, float seconds) {
    if (!Feedback::IsOn()) return;
    distortion_ = std::max(distortion_, std::min(amount, 1.0f)), distortionFade_ = distortion_ / seconds;
}
void FightEye::SetMoment(bool isOn, bool isGray) { isMoment_ = isOn, isGray_ = isGray; }

void FightEye::UpdateLens() {
    engine::SceneLook& look = Renderer::Look();
    if (QualityLevel::m_iQualityLevel <= Number(QualityLevel::EQuality::EMedLOD_NoPP)) look.flares = 0;
    float before = blur_;
    blur_ = GameStateMachine::State == ZELTGameState::GamePaused ? std::min(blur_ + Time::UnscaledDelta() * 5, 0.9f)
                                                                 : std::max(blur_ - Time::UnscaledDelta() * 5, 0.0f);
    if (blur_ != before) look.blur = blur_;
    if (distortion_ <= 0) return;
    look.split = distortion_ * (0.6f + 0.4f * std::sin(float(std::fmod(Time::Unscaled(), 1000)) * 90));
    distortion_ -= Time::UnscaledDelta() * distortionFade_;
    if (distortion_ <= 0) look.split = distortion_ = 0;
}

void FightEye::FlyThroughArena(const ArenaSpecialCamera& flight) {
    transform().SetPosition(flight.transform().Position());
    transform().SetRotation(flight.transform().Rotation());
    if (auto* eye = Get<engine::Camera>()) eye->fieldOfView = 52;
    Renderer::Look().focus = 0;
}

void FightEye::LateUpdate() {
    UpdateLens();
    if (auto* flight = FindFirst<ArenaSpecialCamera>(); flight && flight->bSPCamActive) return FlyThroughArena(*flight);
    SpecialCamera* active = nullptr;
    for (SpecialCamera* camera : FindAll<SpecialCamera>())
        if (camera->bSPCamActive) active = camera;
    if (beaten_ && !beaten_->Get<RobotBody>()->IsInLastBlow()) blowTill_ = std::min(blowTill_, Time::Unscaled());
    bool isStaged = active && Time::Unscaled() >= blowTill_ && Stage(*active);
    SetFinish(isMoment_);
    auto* camera = FindFirst<GameCamera>();
    Renderer::Look().focus = camera ? FocusOn(*camera) : 0;
    if (!isStaged) {
        if (camera && std::exchange(filming_, nullptr)) lens_.Cut();
        if (camera && !ShowFallen(*camera)) Follow(*camera);
        LookAtBlow();
    }
    if (portrait_.robot) Portray(*portrait_.robot);
    auto time = float(std::fmod(Time::Unscaled(), 1000));
    glm::vec3 jolt(std::sin(time * 71) + std::sin(time * 43), std::sin(time * 83) + std::sin(time * 37), 0);
    transform().SetPosition(transform().Position() + transform().Rotation() * (jolt * shake_ * 0.5f));
    // The picture of the hit that decides the fight is composed exactly, so the camera soon stops shaking.
    bool isLastBlow = Time::Unscaled() < blowTill_;
    float fade = std::exp(-(isLastBlow ? Time::UnscaledDelta() : Time::Delta()) * 9);
    shake_ *= fade, punch_ *= isLastBlow ? 0 : fade;
    if (auto* eye = Get<engine::Camera>()) eye->fieldOfView -= punch_;
}

void FightEye::Portray(const SceneObject& shown) {
    struct Place {
        // The middle of the robot (to the left), half its width, and its top, as shares of half the picture.
        float middle, half, top;
    };
    constexpr Place beside{0.58f, 0.39f, 0.85f}, below{0, 0.8f, 0.52f};
    constexpr float view = 34;
    auto* lens = Get<engine::Camera>();
    auto* body = shown.Get<RobotBody>();
    if (!lens || !body) return;
    const engine::Transform& robot = shown.transform;
    float tall = body->Look().height;
    glm::vec2 size(0, body->Joint(RobotSkeleton::Head)->transform.Position().y + body->Look().Top() -
                          body->Look().HeightOf(RobotSkeleton::Head));
    for (int part : {RobotSkeleton::LForearm, RobotSkeleton::RForearm, RobotSkeleton::LHand, RobotSkeleton::RHand}) {
        glm::vec3 joint = robot.ToLocal(body->Joint(part)->transform.Position());
        size = glm::max(size, glm::vec2(std::abs(joint.x) + 0.1f * tall, joint.y + 0.15f * tall));
    }
    float step = 1 - std::exp(-Time::UnscaledDelta() * 4);
    Portrait& picture = portrait_;
    picture.size = picture.size.y > 0 ? glm::mix(picture.size, size, step) : size;
    picture.done = picture.isWinner ? picture.done + (1 - picture.done) * step : 1;

    const Place& place = picture.isWinner ? beside : below;
    float half = std::tan(glm::radians(view / 2)), wide = half * engine::Camera::WindowShape(),
          low = picture.isWinner ? -0.04f * tall : 0.28f * tall;
    float distance = std::max((picture.size.y - low) / half / (1 + place.top), picture.size.x / (place.half * wide));
    float high = picture.size.y - distance * half * place.top;
    float side = picture.isWinner ? 0.2f : 0.8f * (robot.Forward().x > 0 ? 1.0f : -1.0f);
    glm::vec3 from = transform().Position(), way = glm::normalize(glm::vec3(side, 0, 1)) * distance;
    glm::quat before = transform().Rotation();
    transform().SetPosition(robot.ToWorld(way + glm::vec3(0, std::max(high * picture.above, 0.25f), 0)));
    transform().LookAt(robot.ToWorld({0, high, 0}));
    glm::vec3 there = transform().Position() + transform().Right() * (place.middle * wide * distance);
    transform().SetPosition(glm::mix(from, there, picture.done));
    transform().SetRotation(glm::slerp(before, transform().Rotation(), picture.done));
    constexpr float Wider = 14, Closes = 0.6f;
    const float more = picture.isWinner ? 0 : Wider * std::max(0.0f, 1 - picture.age / Closes);
    picture.age += Time::UnscaledDelta();
    lens->fieldOfView = glm::mix(lens->fieldOfView, view + more, picture.done);
}

void FightEye::LayBeside(AnimationController& beaten) {
    SceneObject* shown = portrait_.robot.Get();
    auto* winner = shown ? shown->Get<RobotBody>() : nullptr;
    auto* body = beaten.Get<RobotBody>();
    if (!winner || !body) return;
    if (auto* model = beaten.m_myCharacterController()) model->EnableDisableMeshRender(true);
    beaten.Show(CharacterState::Corpse, {}, 0);  // otherwise a robot that has given up in a hold would still sit
    float size = winner->Look().height / 2.2f, half = 0.45f * body->Look().height;
    beaten.transform().SetPosition(shown->transform.ToWorld({half - 3.3f * size, 0, -2.2f * size}));
    beaten.transform().SetAngles({0, shown->transform.Angles().y + 90, 0});
    portrait_.done = 0.999f, portrait_.above = 1.4f;
}

float FightEye::FocusOn(const GameCamera& game) const {
    float far = 0;
    for (auto& robot : {game.Robot1, game.Robot2})
        if (robot && robot->IsActiveInScene())
            far = std::max(far, glm::distance(robot->transform.Position(), transform().Position()));
    return far + 1;
}

void FightEye::SetFinish(bool isSpecial) {
    auto* finish = Get<PostProcessingScriptable>();
    // If the effects were switched on while the picture was grey, they took the grey for the scene's own colours. So
    // they start again with the right ones.
    if (finish && finish->IsEnabled() && colours_)
        finish->SetEnabled(false), DrainColours(false), finish->SetEnabled(true);
    const char* path = !isSpecial ? PostProcessingScriptable::NormalPath
                       : isGray_  ? PostProcessingScriptable::GrayPath
                                  : PostProcessingScriptable::SpecialPath;
    if (finish && !finish->IsEnabled()) return DrainColours(isSpecial && isGray_);
    if (!finish || finish->m_PPSettingsPath == path) return;
    finish->m_PPSettingsPath = path;
    finish->RefreshAssets();
}

// Makes the picture grey while the PostProcessingScriptable is off, as at low quality.
void FightEye::DrainColours(bool isGray) {
    float& colours = Renderer::Look().saturation;
    if (isGray && !colours_) colours_ = std::exchange(colours, colours * 0.08f);
    if (!isGray && colours_) colours = *std::exchange(colours_, std::nullopt);
}

void FightEye::Follow(GameCamera& camera) {
    auto* eye = Get<engine::Camera>();
    auto *first = camera.Robot1 ? camera.Robot1->Get<RobotBody>() : nullptr,
         *second = camera.Robot2 ? camera.Robot2->Get<RobotBody>() : nullptr;
    if (!eye || !first || !second) return;
    constexpr float abovePage = 0.72f;
    lens_.Follow({first, second}, engine::Camera::WindowShape(), showsPage_ ? abovePage : 1);
    transform().SetPosition(lens_.eye), transform().SetRotation(lens_.turn);
    camera.transform().SetPosition(lens_.eye);  // so that effects appear between the camera and the robots
    eye->fieldOfView = FightLens::View;
}

namespace {

// How tall the tallest robot in the picture is, as a factor of a usual height.
float SizeOf(const GameCamera& game) {
    float tallest = 2;
    for (auto& robot : {game.Robot1, game.Robot2})
        if (auto* body = robot->Get<RobotBody>(); body && robot->IsActiveInScene())
            tallest = std::max(tallest, body->Look().height);
    return tallest / 2.4f;
}

AnimationController* OwnerOf(const SpecialCamera& camera, const GameCamera& game) {
    for (auto& robot : {game.Robot1, game.Robot2})
        if (auto* fighter = robot->Get<AnimationController>(); fighter && fighter->MySPCam() == &camera) return fighter;
    return nullptr;
}

bool IsHidden(const AnimationController& robot, const AnimationController& other, glm::vec3 eye) {
    using S = RobotSkeleton;
    auto *body = robot.Get<RobotBody>(), *before = other.Get<RobotBody>();
    if (!body || !before) return false;
    auto isCovered = [&](glm::vec3 place) {
        glm::vec3 way = place - eye;
        for (int part : {S::Pelvis, S::Spine1, S::Spine2}) {
            glm::vec3 middle = before->Joint(part)->transform.Position();
            float share = glm::dot(middle - eye, way) / glm::dot(way, way);
            float girth = std::max(before->Look().Depth(part), before->Look().height * 0.1f) * 1.2f;
            if (share < 1 && glm::distance(eye + way * share, middle) < girth) return true;
        }
        return false;
    };
    return isCovered(body->Joint(S::Head)->transform.Position()) &&
           isCovered(body->Joint(S::Spine2)->transform.Position());
}

float TopOf(const AnimationController& robot) {
    auto* body = robot.Get<RobotBody>();
    if (!body) return 2;
    float top = 0;
    for (int part : {RobotSkeleton::Head, RobotSkeleton::LHand, RobotSkeleton::RHand})
        top = std::max(top, body->Joint(part)->transform.Position().y);
    return top + body->Look().height * 0.2f;
}

// Where the robots' heads are in a hold. The lower head must be above the arrows on the screen, and the higher one
// below the text about the health.
struct HeadsSeen {
    static constexpr float Above = 0.5f, Below = 0.16f;  // from the middle, as shares of half the picture
    float low = 0, high = 0;
    bool isStanding = false;

    explicit HeadsSeen(const GameCamera& game) {
        auto *one = game.Robot1->Get<RobotBody>(), *two = game.Robot2->Get<RobotBody>();
        if (!one || !two) return;
        auto heightOf = [](const RobotBody& body) {
            return body.Joint(RobotSkeleton::Head)->transform.Position().y + body.Look().height * 0.08f;
        };
        low = heightOf(*one), high = heightOf(*two);
        isStanding = std::max(low / one->Look().height, high / two->Look().height) > 0.6f;
        if (low > high) std::swap(low, high);
    }
    float Aim() const { return (low * Above + high * Below) / (Above + Below); }
};

glm::vec3 LensAt(const PoseTrack::Shot& shot, const PoseTrack& track, float seconds) {
    float end = track.length;
    for (auto& next : track.shots)
        if (next.time > shot.time) end = std::min(end, next.time);
    return glm::mix(shot.from, shot.to, glm::smoothstep(0.0f, 1.0f, (seconds - shot.time) / (end - shot.time)));
}

}  // namespace

// Moves the camera back, so that heads, hands and feet are in the picture. `isForHeads`: only the heads count.
void FightEye::StepBack(std::initializer_list<const AnimationController*> robots, float view, bool isCut,
                        bool isForHeads, bool isHold) {
    constexpr float betweenBars = 0.8f;
    float half = std::tan(glm::radians(view / 2)), wide = half * engine::Camera::WindowShape(), back = 0;
    // In the pins and holds of a ring fight, the fists must also stay between the black bars.
    bool isInRing = filmedState_ == int(eSpCameraState::Pin);
    float most = 3.5f;
    for (auto* robot : robots) {
        auto* body = robot ? robot->Get<RobotBody>() : nullptr;
        if (!body) continue;
        most = std::max(most, body->Look().height * 1.6f);
        for (int part : {RobotSkeleton::Head, RobotSkeleton::LHand, RobotSkeleton::RHand, RobotSkeleton::LFoot,
                         RobotSkeleton::RFoot}) {
            if (isForHeads && part != RobotSkeleton::Head) continue;
            if (isInRing && part >= RobotSkeleton::LThigh) continue;
            glm::vec3 seen = transform().ToLocal(body->Joint(part)->transform.Position());
            float margin = body->Look().height * (part >= RobotSkeleton::LThigh ? 0.05f
                                                  : part == RobotSkeleton::Head ? 0.2f
                                                                                : 0.24f);
            float high = half * (isHold ? seen.y > 0 ? HeadsSeen::Above : HeadsSeen::Below
                                 : part == RobotSkeleton::Head || isInRing ? betweenBars
                                                                           : 1);
            const bool isLegBelow = part >= RobotSkeleton::LThigh && seen.y < 0;
            if (!isLegBelow) back = std::max(back, (std::abs(seen.y) + margin) / high - seen.z);
            back = std::max(back, (std::abs(seen.x) + margin) / wide - seen.z);
        }
    }
    back = std::min(back, most);
    movedBack_ = isCut ? back : movedBack_ + (back - movedBack_) * (1 - std::exp(-Time::UnscaledDelta() * 8));
    glm::vec3 eye = transform().Position() - transform().Forward() * movedBack_;
    transform().SetPosition({eye.x, std::max(eye.y, 0.2f), eye.z});
}

// Leaves room on the left for the rings.
void FightEye::StepAside(glm::vec3 aim, float view, bool isCut) {
    constexpr float aside = 0.28f;
    const float wanted = showsRings_ ? aside : 0;
    aside_ = isCut ? wanted : aside_ + (wanted - aside_) * (1 - std::exp(-Time::UnscaledDelta() * 8));
    const float away = glm::dot(aim - transform().Position(), transform().Forward());
    const float wide = std::tan(glm::radians(view / 2)) * engine::Camera::WindowShape();
    transform().SetPosition(transform().Position() - transform().Right() * (aside_ * wide * away));
}

void FightEye::StayBetweenRopes(glm::vec3 aim) {
    glm::vec3 eye = transform().Position(), way = eye - aim;
    float inside = std::clamp(eye.x, -BetweenRopes, BetweenRopes);
    if (inside == eye.x) return;
    float deep = std::sqrt(std::max(way.x * way.x + way.z * way.z - (inside - aim.x) * (inside - aim.x), 0.0f));
    transform().SetPosition({inside, eye.y, aim.z + std::copysign(deep, way.z)});
    transform().LookAt(aim);
}

bool FightEye::StageShot(SpecialCamera& camera, const GameCamera& game) {
    AnimationController* own = OwnerOf(camera, game);
    AnimationController* other = own ? own->Opponent().Get() : nullptr;
    const ClipRecord* clip = own ? own->myMoveSet->clips.Current() : nullptr;
    if (!clip || !other) return false;
    const PoseTrack& track = *PoseBook::Get().Find(clip->clip ? clip->clip->Name : clip->clipName);
    const PoseTrack::Shot* shot = track.ShotAt(clip->secondsPlayed);
    if (!shot) return false;
    if (own->IsInRipOffAction()) return StageFinisher(camera, *own, *shot);
    glm::vec3 at = LensAt(*shot, track, clip->secondsPlayed);
    bool isOfOwn = shot->on == PoseTrack::Shot::Own, isOfOther = shot->on == PoseTrack::Shot::Other;
    float towards = isOfOwn ? 0 : isOfOther ? 1 : 0.5f;
    glm::vec3 middle = glm::mix(MiddleOf(own->Object()), MiddleOf(other->Object()), towards);
    float size = SizeOf(game), side = own->IsUserRobot() ? 1.0f : -1.0f;
    auto placed = [&](float further) {
        float around = glm::radians(at.x + further) * side;
        return glm::vec3(middle.x + std::sin(around) * at.z * size, at.y * size,
                         middle.z - std::cos(around) * at.z * size);
    };
    bool isCut = std::exchange(shotAt_, shot->time) != shot->time;
    if (isCut) turnedAway_ = 0;
    // Degrees by which the camera turns at most, so that the performer doesn't hide the victim.
    constexpr float most = 60;
    auto isHidden = [&] { return !isOfOwn && turnedAway_ < most && IsHidden(*other, *own, placed(turnedAway_)); };
    while (isCut && isHidden()) turnedAway_ += 10;
    if (!isCut && isHidden()) turnedAway_ = std::min(turnedAway_ + 50 * Time::Delta(), most);
    glm::vec3 eye = placed(turnedAway_), aim = middle + glm::vec3(0, shot->look * size, 0);
    aim_ = isCut ? aim : aim_ + (aim - aim_) * (1 - std::exp(-Time::Delta() * 12));
    transform().SetPosition(eye);
    transform().LookAt(aim_);
    StepBack({isOfOther ? nullptr : own, isOfOwn ? nullptr : other}, shot->view, isCut);
    StayBetweenRopes(aim_);
    camera.transform().SetPosition(eye);
    if (auto* lens = Get<engine::Camera>()) lens->fieldOfView = shot->view;
    return true;
}

bool FightEye::StageFinisher(SpecialCamera& camera, const AnimationController& own, const PoseTrack::Shot& shot) {
    auto *winner = own.Get<RobotBody>(), *beaten = own.Opponent()->Get<RobotBody>();
    auto* lens = Get<engine::Camera>();
    if (!winner || !beaten || !lens) return false;
    bool isCut = std::exchange(shotAt_, shot.time) != shot.time;
    BodiesSeen::Lens best = finisher_.Follow(*winner, shot.on == PoseTrack::Shot::Own ? nullptr : beaten, isCut,
                                             engine::Camera::WindowShape());
    transform().SetPosition(best.eye), transform().SetRotation(best.turn);
    camera.transform().SetPosition(best.eye);
    lens->fieldOfView = best.view;
    return true;
}

// Moves the camera closer to a robot that is alone, as far as its arms leave room.
static void ComeCloser(BodiesSeen::Lens& lens, glm::vec3 robot, float top) {
    constexpr float share = 0.4f;
    const float slope = std::tan(glm::radians(lens.view / 2)), wide = slope * lens.shape;
    const float away = glm::dot(robot - lens.eye, lens.turn * glm::vec3(0, 0, 1));
    const float nearer = std::min(share * away, lens.free / wide);
    lens.free -= nearer * wide;
    lens.eye += lens.turn * glm::vec3(lens.free * 0.5f, nearer * slope * top, nearer);
}

void FightEye::Frame(const RobotBody& winner, const RobotBody* beaten, float edge) {
    constexpr float view = 38, turns = 4;  // degrees; degrees per second
    bool isCut = framed_.first != &winner || framed_.second != beaten;
    if (isCut)
        framed_ = {&winner, beaten}, frame_ = std::make_unique<BodiesSeen>(winner, beaten, 0.15f), framedFor_ = 0;
    framedFor_ += Time::Delta();
    frame_->Refresh();
    float around = 12 - turns * framedFor_, above = 0.07f;
    // If the beaten robot was thrown far away, the camera turns, so that it lies in the foreground.
    if (beaten) {
        const float gap = MiddleOf(beaten->Object()).x - MiddleOf(winner.Object()).x;
        const float apart = glm::smoothstep(1.2f, 3.6f, std::abs(gap));
        around = glm::mix(around, std::copysign(34.0f, -gap), apart), above += 0.06f * apart;
    }
    auto from = [&](float height) {
        glm::vec3 way = glm::angleAxis(glm::radians(around), glm::vec3(0, 1, 0)) * glm::vec3(0, height, -1);
        return frame_->Around(way, view, engine::Camera::WindowShape(), {0.88f, edge});
    };
    // A wide chest can hide a low head, so the camera rises. `enough`: share of the face that must be visible. `rises`:
    // how far the camera rises in a second, as a share of its distance.
    constexpr float enough = 0.6f, rises = 0.5f;
    float wanted = above, most = 0;
    for (float height = above; !beaten && height < 0.6f && most < enough; height += 0.13f)
        if (float face = frame_->From(from(height)).face[0]; face > most + 0.05f) most = face, wanted = height;
    const float farthest = isCut ? 1 : rises * Time::Delta();
    framedFrom_ += std::clamp(wanted - framedFrom_, -farthest, farthest);
    BodiesSeen::Lens best = from(framedFrom_);
    // At the edge of the ring, the camera turns back between the ropes.
    for (int tries = 25; beaten && tries > 0 && std::abs(best.eye.x) > BetweenRopes - 1; --tries) {
        around += std::copysign(3.0f, best.eye.x);
        best = from(framedFrom_);
    }
    if (!beaten) ComeCloser(best, winner.transform().Position(), edge);
    best.eye.y = std::max(best.eye.y, 0.25f);
    // A victory begins with a cut. After the last hit, the camera moves to its new place instead.
    float step = isCut && !beaten ? 1 : 1 - std::exp(-Time::UnscaledDelta() * (beaten ? 6.0f : 14.0f));
    transform().SetPosition(glm::mix(transform().Position(), best.eye, step));
    transform().SetRotation(glm::slerp(transform().Rotation(), best.turn, step));
    auto* lens = Get<engine::Camera>();
    lens->fieldOfView = glm::mix(lens->fieldOfView, view, step);
}

bool FightEye::StageWinner(SpecialCamera& camera, const AnimationController& winner) {
    auto* body = winner.Get<RobotBody>();
    if (!body || !Get<engine::Camera>()) return false;
    filming_ = &camera, filmedState_ = int(camera.SPCamState());
    // Share of the picture's height for the winner, who may hold a belt over its head.
    constexpr float betweenBars = 0.69f, belowBelt = 0.55f;
    Frame(*body, nullptr, camera.SPCamState() == eSpCameraState::TitleVictory ? belowBelt : betweenBars);
    camera.transform().SetPosition(transform().Position());  // so that effects appear between the camera and the robots
    return true;
}

bool FightEye::ShowFallen(const GameCamera& game) {
    auto *first = game.Robot1 ? game.Robot1->Get<AnimationController>() : nullptr,
         *second = game.Robot2 ? game.Robot2->Get<AnimationController>() : nullptr;
    if (!first || !second || !first->gameOver || !Get<engine::Camera>()) return false;
    if (first->IsCharacterDead()) std::swap(first, second);
    auto *winner = first->Get<RobotBody>(), *beaten = second->Get<RobotBody>();
    bool isOver = second->IsCharacterDead() && !States::IsVictory(first->GetState()) && winner && beaten;
    if (isOver) Frame(*winner, beaten, 0.84f);
    return isOver;
}

// Shows the fight on the ladder: the climber's hands, the belt above them, and both heads. Texts are at the top and at
// the bottom, as in holds.
void FightEye::FrameClimb(const GameCamera& game, float around, float view, bool isCut) {
    using S = RobotSkeleton;
    constexpr float side = 0.8f, top = 0.84f, bottom = 0.6f;  // shares of half the picture that the robots may fill
    FightLens::Edges edges(std::tan(glm::radians(view / 2)), engine::Camera::WindowShape(), {side, top, bottom});
    const glm::vec3 ahead = glm::normalize(glm::vec3(-std::sin(around), 0.04f, std::cos(around)));
    const glm::vec3 right = glm::normalize(glm::cross(glm::vec3(0, 1, 0), ahead));
    const glm::mat3 axes(right, glm::cross(ahead, right), ahead);
    for (auto& robot : {game.Robot1, game.Robot2}) {
        auto* body = robot->Get<RobotBody>();
        if (!body) continue;
        const float tall = body->Look().height;
        for (int part : {S::Head, S::LHand, S::RHand}) {
            // Vector * matrix: the same as transpose(axes) * vector.
            const glm::vec3 seen = body->Joint(part)->transform.Position() * axes;
            edges.Widen(seen, 0.12f * tall);
            edges.Raise(seen + glm::vec3(0, 0.12f * tall, 0));
            if (part == S::Head) edges.Lower(seen - glm::vec3(0, 0.15f * tall, 0));
        }
    }
    const float highest = std::max(game.Robot1->transform.Position().y, game.Robot2->transform.Position().y);
    constexpr float climbs = 0.5f;  // a robot that is lower than this has fallen, and the belt doesn't matter now
    if (auto* stage = highest > climbs ? ArenaStage::Current() : nullptr)
        if (std::optional<glm::vec3> belt = stage->TopOfBelt()) edges.Raise(*belt * axes);
    const glm::vec3 wanted = edges.Nearest() * glm::vec3(1, 1, -1);
    climbFrom_ = isCut ? wanted : glm::mix(climbFrom_, wanted, 1 - std::exp(-Time::UnscaledDelta() * 6));
    transform().SetPosition(axes * climbFrom_);
    transform().SetRotation(glm::quat_cast(axes));
}

bool FightEye::Stage(SpecialCamera& camera) {
    GameCamera* game = camera.hGameCamera ? camera.hGameCamera.Get() : FindFirst<GameCamera>();
    bool isWon = camera.SPCamState() == eSpCameraState::Win || camera.SPCamState() == eSpCameraState::TitleVictory;
    if (AnimationController* winner = isWon && game ? OwnerOf(camera, *game) : nullptr)
        return StageWinner(camera, *winner);
    const Path* path = PathOf(camera.SPCamState());
    if (!path || !game || !game->Robot1 || !game->Robot2) return false;
    bool isCut = filming_ != &camera || filmedState_ != int(path->state);
    if (isCut) {
        filming_ = &camera, filmedState_ = int(path->state), filmedFor_ = 0, shotAt_ = -1;
    }
    if (StageShot(camera, *game)) return true;
    filmedFor_ += Time::Delta() * camera.CameraSpeed;
    float share = glm::smoothstep(0.0f, 1.0f, filmedFor_ / path->seconds);
    glm::vec3 at = glm::mix(path->from, path->to, share);
    glm::vec3 first = game->Robot1->transform.Position(), second = game->Robot2->transform.Position();
    glm::vec3 middle = (first + second) * 0.5f;
    float size = SizeOf(*game), distance = at.z * size + glm::distance(first, second) * 0.55f;
    float around = glm::radians(at.x);
    if (path->state == eSpCameraState::Ladder) {
        // Both robots look at the ladder, so the camera stands behind it.
        const AnimationController* climber = OwnerOf(camera, *game);
        FrameClimb(*game, climber && !climber->IsUserRobot() ? -around : around, path->view, isCut);
        StepAside(middle, path->view, isCut);
        camera.transform().SetPosition(transform().Position());
        if (auto* lens = Get<engine::Camera>()) lens->fieldOfView = path->view;
        return true;
    }
    glm::vec3 eye = middle + glm::vec3(std::sin(around) * distance, at.y * size, -std::cos(around) * distance);
    transform().SetPosition(eye);
    AnimationController* owner = path->state == eSpCameraState::RipOff ? OwnerOf(camera, *game) : nullptr;
    float look = std::max(2.3f * size * path->look, owner ? TopOf(*owner) * 0.52f : 0);
    HeadsSeen heads(*game);
    bool isHold = path->state == eSpCameraState::Pin && heads.isStanding;
    if (isHold) look = heads.Aim();
    looksAt_ = isCut ? look : looksAt_ + (look - looksAt_) * (1 - std::exp(-Time::UnscaledDelta() * 6));
    glm::vec3 aim = middle + glm::vec3(0, looksAt_, 0);
    transform().LookAt(aim);
    if (owner) StepBack({owner}, path->view, isCut);
    else
        StepBack({game->Robot1->Get<AnimationController>(), game->Robot2->Get<AnimationController>()}, path->view,
                 isCut, true, isHold);
    StayBetweenRopes(aim);
    if (path->state == eSpCameraState::Pin) StepAside(aim, path->view, isCut);
    camera.transform().SetPosition(eye);
    if (auto* lens = Get<engine::Camera>()) lens->fieldOfView = path->view;
    return true;
}
