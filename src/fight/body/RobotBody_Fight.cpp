#include <glm/glm.hpp>

#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "fight/body/ArmRoom.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

namespace {

// Seconds until a guard is shown: the player's, or one that has to stop an attack now.
constexpr float GivesWay = 0.03f;
constexpr float BendsIn = 0.034f;  // seconds until a robot that is hit is bent round the fist
constexpr float Rises = 0.15f;     // seconds until the opponent's guard is up, if there is time for it
constexpr float MetArms = -0.04f;  // seconds until the hit: below 0, because it has just happened
constexpr float Goes = 0.5f;       // real seconds in which the pose of the last hit fades

const std::string& NameOf(const ClipRecord& clip) {
    return clip.clip && !clip.clip->Name.empty() ? clip.clip->Name : clip.clipName;
}

bool IsGuarding(const AnimationController* fighter) {
    return fighter && (fighter->IsInBlock() || fighter->IsInBlockReaction());
}

// Whether the robot's arms must stop an attack right now. Otherwise it raises them slowly enough for the player to see.
bool IsHurried(const AnimationController& fighter) {
    const AnimationController* other = fighter.Opponent().Get();
    if (!other || !fighter.IsEnabled()) return false;
    float left = other->SecondsUntilHit();
    bool isDue = other->IsInOffense() && left > -Rises && left < Rises + 2 * Time::FrameSeconds;
    return isDue || other->IsInSpecialMoveFail();
}

// Whether ArmRoom may move the arms out of the robot's trunk. When the robot is hit, and in the holds of ring fights,
// they move too fast for that.
bool HasQuietArms(std::string_view clip) {
    bool isHit = clip.ends_with("_reaction") && !clip.ends_with("Block_reaction");
    return !isHit && !clip.starts_with("Ring_");
}

void Tremble(Pose& pose) {
    auto time = float(std::fmod(Time::Now(), 1000));
    pose.Set(Pose::Hips, pose.Get(Pose::Hips) + glm::vec3(0, 0, std::sin(time * 150) * 0.02f));
}

}  // namespace

static void HoldEachOther(Pose& pose, const PoseTrack& track, float time, float begun, const RobotBody& own,
                          const RobotBody& other) {
    float share = 0;
    if (own.Get<AnimationController>()->IsInRipOffAction()) FistAim::StandBack(pose, time, own, other);
    if (const PoseTrack::Grip* grip = track.GripAt(time, share))
        FistAim::Grip(pose, share * glm::smoothstep(0.0f, 0.15f, begun), own, other, *grip);
    if (track.heldTill <= 0) return;
    share = glm::smoothstep(track.heldFrom - 0.12f, track.heldFrom, time) *
            (1 - glm::smoothstep(track.heldTill, track.heldTill + 0.12f, time));
    FistAim::Lie(pose, share, own, other);
}

// Whether the pose is turned towards the camera. Not in the menus and in intros; not for winners, who turn to the
// camera by themselves; not in holds, which are filmed from all sides; and not for beaten robots, which bend down.
bool RobotBody::MustFaceCamera(std::string_view clip) const {
    auto* fighter = Get<AnimationController>();
    return fighter && !clip.starts_with("Ring_") && fighter->GetState() != CharacterState::Intro &&
           !fighter->IsAboutToDie() && !fighter->IsInRipOffReaction() && !States::IsVictory(fighter->GetState());
}

// How much the left and the right hand attack, from 0 to 1. A fist that is drawn back doesn't make room for the face,
// because players recognise an attack by it; one that returns after the hit does.
glm::vec2 RobotBody::Striking(const AnimationController& fighter, std::string_view clip, float seconds) const {
    const bool isSpecial = fighter.IsInSpecialMoveSuccess();
    if (!fighter.IsInOffense() && !isSpecial) return glm::vec2(0);
    const glm::vec2 strikes = RobotManner::Striking(*PoseBook::Get().Find(clip, look_->kind), seconds);
    return isSpecial ? strikes : strikes * (1 - glm::smoothstep(0.1f, 0.25f, seconds - FistAim::LandsAt(fighter)));
}

Pose RobotBody::PoseAt(std::string_view clip, float seconds, float length) const {
    Pose pose = RobotMotion::At(clip, seconds, length, *look_, false);
    auto* fighter = Get<AnimationController>();
    if (MustFaceCamera(clip)) {
        RobotMotion::FaceOut(pose);
        const float hits = glm::smoothstep(-0.28f, -0.14f, seconds - FistAim::LandsAt(*fighter));
        const bool isAttacking = fighter->IsInOffense() || fighter->IsInSpecialMoveSuccess();
        ArmRoom::LowerShoulder(pose, *look_, glm::normalize(toCamera_),
                               isAttacking ? hits * Striking(*fighter, clip, seconds) : glm::vec2(1));
        // A camera behind the robot would only see the back of its head, so the head turns further.
        const float behind = glm::smoothstep(0.1f, 0.6f, -toCamera_.z);
        pose.Set(Pose::Head, pose.Get(Pose::Head) + glm::vec3(0, 28 * behind, 0));
    }
    if (HasQuietArms(clip)) ArmRoom::Apply(pose, *look_);
    if (fighter && !clip.starts_with("Ring_")) {
        const float widest = IsGuarding(fighter) ? 0.125f : 0.085f;
        ArmRoom::ShowFace(pose, *look_, glm::normalize(toCamera_), Striking(*fighter, clip, seconds), widest);
    }
    if (fighter && States::IsVictory(fighter->GetState()))
        pose.Set(Pose::Head, pose.Get(Pose::Head) - glm::vec3(0, look_->beak, 0));
    return mirrored_ ? pose.Mirrored() : pose;
}

// `toCamera_` changes gradually. Otherwise the arms, which make room for the face, would jump when the camera changes.
void RobotBody::FindCamera() {
    const auto* eye = engine::Camera::Main();
    if (!eye) return;
    glm::vec3 way = eye->transform().Position() - joints_[RobotSkeleton::Head]->transform.Position();
    way = glm::inverse(transform().Rotation()) * way;
    if (mirrored_) way.x = -way.x;
    toCamera_ = glm::mix(toCamera_, glm::normalize(way), 1 - std::exp(-Time::UnscaledDelta() * 15));
}

void RobotBody::LookDownAtOpponent(Pose& pose) {
    auto* fighter = Get<AnimationController>();
    AnimationController* other = fighter ? fighter->Opponent().Get() : nullptr;
    bool isOver = other && other->IsDown() && (fighter->IsInIdle() || fighter->IsInMovement());
    loweredGuard_ = std::clamp(loweredGuard_ + (isOver ? 4 : -8) * Time::Delta(), 0.0f, 1.0f);
    if (loweredGuard_ <= 0) return;
    Pose proud = PoseAt("StandsOver", 0);
    for (Pose::Slot slot : {Pose::LeftFoot, Pose::RightFoot, Pose::LeftToes, Pose::RightToes})
        proud.Set(slot, pose.Get(slot));
    pose = Pose::Mix(pose, proud, glm::smoothstep(0.0f, 1.0f, loweredGuard_));
}

void RobotBody::MoveAboutInGuard(Pose& pose, std::string_view clip) {
    auto* fighter = Get<AnimationController>();
    bool isWaiting =
        fighter && fighter->IsInIdle() && clip.ends_with("Stance") && loweredGuard_ <= 0 && armsAside_ <= 0;
    // Seconds in its guard until the robot begins to move about, and until it does so fully.
    constexpr float begins = 0.35f, all = 0.65f;
    waitedFor_ = isWaiting ? std::min(waitedFor_ + Time::Delta(), all) : 0;
    if (waitedFor_ <= begins) return;
    const float length = PoseBook::Get().Find("Waits", look_->kind)->length;
    // The shift keeps the two robots from moving in step.
    const double time = Time::Now() * look_->tempo + (mirrored_ ? 0.4 * length : 0);
    Pose lively = PoseAt("Waits", float(std::fmod(time, length)));
    for (Pose::Slot slot : {Pose::LeftFoot, Pose::RightFoot, Pose::LeftToes, Pose::RightToes})
        lively.Set(slot, pose.Get(slot));
    pose = Pose::Mix(pose, lively, glm::smoothstep(begins, all, waitedFor_));
}

void RobotBody::Follow(MoveSetScriptZELT& moves) {
    FindCamera();
    auto* fighter = Get<AnimationController>();
    bool isStill = fighter && fighter->blows.IsStoppedByBlow() && !fighter->IsInReaction();
    const ClipRecord& clip = *moves.clips.Current();
    if (isAboutToHit_ && fighter->blows.IsStoppedByBlow() && moves.clips.Starts() != starts_) return Meet(*fighter);
    if (std::exchange(isStill_, isStill) && isStill) {
        fadeStart_ += Time::Delta();
        return KeepFistOnOpponent();
    }
    bool isHeld = fighter && fighter->blows.IsStoppedByBlow() && fighter->IsInReaction();
    const std::string& name = NameOf(clip);
    Pose shown = PoseAt(name, PoseTime(moves.clips, name), clip.length);
    Blend(shown, moves.clips);
    bool isOpen = fighter && fighter->blows.IsOpen() && clip.secondsPlayed > FistAim::LandsAt(*fighter);
    armsAside_ = std::clamp(armsAside_ + (isOpen ? 10 : -7) * Time::Delta(), 0.0f, 1.0f);
    if (IsGuarding(fighter) || (fighter && fighter->IsInAttackReaction())) armsAside_ = 0;
    if (armsAside_ > 0) shown = Pose::Mix(shown, PoseAt("Stun", 0.3f), 0.8f * armsAside_);
    LookDownAtOpponent(shown);
    MoveAboutInGuard(shown, name);
    shown_ = shown;
    idleShare_ =
        std::clamp(idleShare_ + (PoseBook::Get().Find(name, look_->kind)->loops ? 4 : -7) * Time::Delta(), 0.0f, 1.0f);
    RobotMotion::Breathe(shown, Time::Now(), *look_, idleShare_);
    if (fighter) MeetOther(shown, *fighter, name, clip);
    else feet_.Apply(shown, transform(), look_->skeleton.legLength);
    if (isHeld) Tremble(shown);
    SetPose(completePose_ = shown);
    auto* striker = isHeld && fighter->IsInAttackReaction() && fighter->Opponent()
                        ? fighter->Opponent()->Get<RobotBody>()
                        : nullptr;
    if (striker) striker->KeepFistOnOpponent();
}

// While both robots stand still, the fist stays on the opponent, which is bent by it.
void RobotBody::KeepFistOnOpponent() {
    auto& fighter = *Get<AnimationController>();
    const ClipPlayer& clips = fighter.myMoveSet->clips;
    if (!isStill_ || clips.Starts() != starts_) return;
    Strike(completePose_ = poseBeforeAiming_, fighter, *clips.Current());
    SetPose(completePose_);
}

void RobotBody::ShowAhead(float seconds) {
    if (seconds <= 0) return SetPose(completePose_);
    auto& fighter = *Get<AnimationController>();
    const ClipRecord& clip = *fighter.myMoveSet->clips.Current();
    const float then = std::min(clip.secondsPlayed + seconds, clip.length);
    Pose pose = PoseAt(NameOf(clip), then, clip.length);
    if (auto* other = fighter.Opponent() ? fighter.Opponent()->Get<RobotBody>() : nullptr)
        HoldEachOther(pose, *PoseBook::Get().Find(NameOf(clip), look_->kind), then, then, *this, *other);
    SetPose(pose);
}

void RobotBody::MeetOther(Pose& shown, AnimationController& fighter, const std::string& name, const ClipRecord& clip) {
    AnimationController* opponent = fighter.Opponent().Get();
    auto* other = opponent ? opponent->Get<RobotBody>() : nullptr;
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    bool isHeld = track.heldTill > 0 || !track.grips.empty();
    if (other && MustFaceCamera(name) && !isHeld) {
        // While both robots stand still after a hit, they keep their distance. The fist follows the robot that is hit,
        // so if that robot gave way to it, both would slide on.
        if (fighter.blows.IsStoppedByBlow()) room_.Keep(shown, *this);
        else room_.Apply(shown, *this, *other);
    }
    Pose rhythm = shown;
    rhythm.Add(shown_, -1);
    float firm = fighter.IsInOffense() ? FistAim::Lands(fighter, clip.secondsPlayed) : 0;
    feet_.Apply(shown, transform(), look_->skeleton.legLength, firm);
    if (other && isHeld)
        HoldEachOther(shown, track, clip.secondsPlayed, float(Time::Now() - fadeStart_), *this, *other);
    if (States::IsVictory(fighter.GetState())) FistAim::ShowTrophy(shown, *this);
    poseBeforeAiming_ = shown;
    Strike(shown, fighter, clip);
    for (Pose::Slot slot : {Pose::Hips, Pose::LeftHand, Pose::RightHand})
        shown_.Set(slot, shown.Get(slot) - rhythm.Get(slot));
}

void RobotBody::Strike(Pose& pose, AnimationController& fighter, const ClipRecord& clip) {
    bool isBlow = fighter.IsInOffense() || fighter.IsInSpecialMoveFail();
    float hit = isBlow ? FistAim::LandsAt(fighter) : clip.secondsPlayed;
    Pose struck = PoseAt(NameOf(clip), hit, clip.length);
    room_.Keep(struck, *this);
    fists_.Apply(pose, struck, *this, fighter, SecondsShown(fighter.myMoveSet->clips));
    if (isBlow) {
        // Aiming and drawing back may have moved hands into the robot's own trunk, so ArmRoom moves them out again.
        Pose free = pose;
        ArmRoom::Apply(free, *look_, 0.05f);
        const bool isRight = glm::length(struck.Get(Pose::RightHand)) > glm::length(struck.Get(Pose::LeftHand));
        const float lands = FistAim::Lands(fighter, SecondsShown(fighter.myMoveSet->clips));
        for (Pose::Slot hand : {Pose::LeftHand, Pose::RightHand}) {
            const bool strikes = isRight == (hand == Pose::RightHand);
            pose.Set(hand, glm::mix(free.Get(hand), pose.Get(hand), strikes ? lands : 0));
        }
    }
    float left = LandsIn(fighter, clip);
    isAboutToHit_ = left > 0 && left < 1.5f * Time::FrameSeconds;
    poseBeforeHoldingBack_ = pose;
    AnimationController* opponent = fighter.Opponent().Get();
    if (left > 0 && opponent && opponent->Get<RobotBody>()) FistAim::HoldBack(pose, left, *this, *opponent);
}

void RobotBody::Meet(const AnimationController& fighter) {
    if (!std::exchange(isStill_, true)) {
        completePose_ = poseBeforeHoldingBack_;
        if (IsGuarding(fighter.Opponent().Get())) FistAim::HoldBack(completePose_, MetArms, *this, *fighter.Opponent());
        for (Pose::Slot hand : {Pose::LeftHand, Pose::RightHand}) shown_.Set(hand, completePose_.Get(hand));
    }
    SetPose(completePose_);
}

// Seconds until the robot's attack or grip takes effect. 0 if there is none, or if it already has.
float RobotBody::LandsIn(const AnimationController& fighter, const ClipRecord& clip) const {
    float lands = fighter.IsInOffense() ? FistAim::LandsAt(fighter) : 0;
    for (const PoseTrack::Grip& grip : PoseBook::Get().Find(NameOf(clip), look_->kind)->grips)
        if (grip.isReaching) lands = grip.from;
    float pace = fighter.myMoveSet->clips.Speed() * clip.speed;
    return pace > 0 ? std::max((lands - clip.secondsPlayed) / pace, 0.0f) : 0;
}

void RobotBody::Hold(const LastBlow& blow) {
    lastBlow_ = blow;
    SetPose(InLastBlow(blow.since));
}

bool RobotBody::IsInHold() const {
    auto* fighter = Get<AnimationController>();
    const ClipRecord* clip = fighter && fighter->myMoveSet ? fighter->myMoveSet->clips.Current() : nullptr;
    return clip && NameOf(*clip).starts_with("Ring_");
}

bool RobotBody::IsInLastBlow() const { return Time::Unscaled() < lastBlow_.till; }

void RobotBody::ShowLastBlow() {
    double now = Time::Unscaled();
    if (now >= lastBlow_.till + Goes || !lastBlow_.other) return;
    auto isOver = [](const RobotBody& robot) {
        auto* fighter = robot.Get<AnimationController>();
        return fighter->IsInRipOffAction() || fighter->IsInRipOffReaction() || States::IsVictory(fighter->GetState());
    };
    if (isOver(*this) || isOver(*lastBlow_.other)) lastBlow_.till = 0;
    float share = 1 - glm::smoothstep(0.0f, Goes, float(now - lastBlow_.till));
    SetPose(Pose::Mix(completePose_, InLastBlow(now), share));
}

Pose RobotBody::InLastBlow(double now) {
    auto at = [&](std::string_view clip) {
        return RobotMotion::At(clip, float(now - lastBlow_.since), 0, *look_, false);
    };
    Pose held = at(fmt::format("{}{}", lastBlow_.gives ? "finish" : "finished", lastBlow_.kind));
    if (!lastBlow_.gives) {
        float taller = look_->HeightOf(RobotSkeleton::Head) / lastBlow_.other->Look().HeightOf(RobotSkeleton::Head);
        held = Pose::Mix(held, at("finishedlow"), glm::smoothstep(1.05f, 1.5f, taller));
    }
    RobotMotion::FaceOut(held);
    if (!lastBlow_.gives) held.Set(Pose::Head, held.Get(Pose::Head) - glm::vec3(0, look_->beak, 0));
    if (mirrored_) held = held.Mirrored();
    if (lastBlow_.gives) fists_.StretchOut(held, *this, *lastBlow_.other, lastBlow_.behind);
    return held;
}

// An attack that is slowed down draws the fist back at once, waits there, and then moves forward at the normal speed.
float RobotBody::SecondsShown(const ClipPlayer& clips) {
    const ClipRecord& clip = *clips.Current();
    auto* fighter = Get<AnimationController>();
    float lands = fighter && fighter->IsInOffense() ? FistAim::LandsAt(*fighter) : 0;
    float left = lands - clip.secondsPlayed, pace = clips.Speed() * clip.speed / clip.baseSpeed;
    const PoseTrack& track = *PoseBook::Get().Find(NameOf(clip), look_->kind);
    bool waits = left > 0 && pace > 0 && pace < 1 && track.keys.size() > 1;
    if (!waits) return secondsShown_ = fighter && !fighter->IsEnabled() ? Returns(*fighter, clip) : clip.secondsPlayed;
    bool isNew = clips.Starts() != starts_;
    float since = isNew ? 0 : float(Time::Now() - fadeStart_), drawn = track.keys[1].time * clip.length / track.length;
    float now = std::max(std::min(since * clip.baseSpeed, drawn), lands - left / pace);
    return secondsShown_ = isNew ? now : std::max(now, secondsShown_);
}

// In a ring fight, a robot doesn't get back into its guard before it may act again, because players look out for that.
float RobotBody::Returns(AnimationController& fighter, const ClipRecord& clip) const {
    const AnimationInfo* info = fighter.Info(fighter.GetState());
    const PoseTrack& track = *PoseBook::Get().Find(NameOf(clip), look_->kind);
    bool isBlow = fighter.IsInOffense(), isHit = fighter.IsInAttackReaction();
    if (!info || !(isBlow || isHit) || info->nextState == CharacterState::GetUp || track.keys.size() < 2)
        return clip.secondsPlayed;
    // The share of the way back to the guard that the robot has gone when it may act again.
    constexpr float Back = 0.5f;
    float from = isBlow ? FistAim::LandsAt(fighter) : track.keys[1].time;
    float till = isBlow ? info->animOverFrameTime : clip.length;
    if (clip.secondsPlayed <= from || till <= from) return clip.secondsPlayed;
    float share = std::min((clip.secondsPlayed - from) / (till - from), 1.0f);
    return from + (clip.length - from) * Back * share * share;
}

// Long legs walk with slower steps than short ones, so that no foot slides.
float RobotBody::PoseTime(const ClipPlayer& clips, const std::string& name) {
    const ClipRecord& clip = *clips.Current();
    if (clips.Starts() != starts_) startRound_ = clip.timesPlayed;
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    if (track.stride <= 0 || !clip.clip || clip.length <= 0) return SecondsShown(clips);
    float walked = clip.clip->Forward(clip.length) / clip.length;  // metres a second
    float rate = std::abs(walked) / (track.stride * look_->skeleton.legLength);
    return (clip.secondsPlayed + float(clip.timesPlayed - startRound_) * clip.length) * rate;
}

void RobotBody::Blend(Pose& pose, const ClipPlayer& clips) {
    auto* fighter = Get<AnimationController>();
    if (clips.Starts() != starts_) {
        fadingDifference_ = starts_ ? shown_ : pose;
        fadingDifference_.Add(pose, -1);
        glm::vec3 extra = fadingDifference_.Get(Pose::Extra);
        extra.z -= std::round(extra.z / 360) * 360;  // a robot that has turned around completely doesn't turn back
        fadingDifference_.Set(Pose::Extra, extra);
        // A full turn, as in a somersault, isn't turned back. Only the rest of the angle fades.
        for (Pose::Slot slot : {Pose::HipTurn, Pose::Chest, Pose::Head}) {
            glm::vec3 turn = fadingDifference_.Get(slot);
            fadingDifference_.Set(slot, {std::remainder(turn.x, 360.0f), turn.y, turn.z});
        }
        if (fighter && fighter->IsInBlockReaction())
            for (Pose::Slot slot : {Pose::Chest, Pose::LeftHand, Pose::RightHand, Pose::Limbs})
                fadingDifference_.Set(slot, glm::vec3(0));
        starts_ = clips.Starts(), fadeStart_ = Time::Now();
        bool wasGuarding = std::exchange(isGuarding_, IsGuarding(fighter));
        isRising_ = isGuarding_ && fighter->IsInBlock() && !fighter->IsUserRobot() && !IsHurried(*fighter);
        isSudden_ = (isGuarding_ && !isRising_) || (wasGuarding && !fighter->IsInOffense());
    }
    auto since = float(Time::Now() - fadeStart_);
    float fade = clips.FadeSeconds();
    if (isSudden_) fade = std::min(fade, isGuarding_ ? GivesWay : Blows::GuardSinks);
    else if (fighter && fighter->blows.IsStoppedByBlow() && fighter->IsInAttackReaction()) fade = BendsIn;
    else if (isRising_ && fighter->IsEnabled()) fade = Rises;
    if (since >= fade) return;
    float share = since / fade;
    pose.Add(fadingDifference_, 1 - (isRising_ ? share * share : glm::smoothstep(0.0f, 1.0f, share)));
}
