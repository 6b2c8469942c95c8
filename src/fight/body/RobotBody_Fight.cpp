#include <glm/glm.hpp>

#include "engine/scene/Time.h"
#include "fight/body/ArmRoom.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

// A body that follows its fighter.

namespace {

constexpr double GivesWay = 0.03;  // seconds
constexpr float Rises = 0.15f;     // seconds, a guard that has time for it
constexpr float MetArms = -0.04f;  // seconds after a guard has stopped it the hands have sunk in a little
constexpr float Goes = 0.5f;       // from the last blow's full stretch, in real time

const std::string& NameOf(const ClipRecord& clip) {
    return clip.clip && !clip.clip->Name.empty() ? clip.clip->Name : clip.clipName;
}

bool IsGuarding(const AnimationController* fighter) {
    return fighter && (fighter->IsInBlock() || fighter->IsInBlockReaction());
}

// One sees an opponent raise his arms, unless they are to stop a blow just then. By the rules of the ring that waits.
bool IsHurried(const AnimationController& fighter) {
    const AnimationController* other = fighter.Opponent().Get();
    if (!other || !fighter.IsEnabled()) return false;
    float left = other->SecondsUntilHit();
    bool isDue = other->IsInOffense() && left > -Rises && left < Rises + 2 * Time::FrameSeconds;
    return isDue || other->IsInSpecialMoveFail();
}

// Those that are thrown about are too quick to be led round the body.
bool HasQuietArms(std::string_view clip) {
    bool isHit = clip.ends_with("_reaction") && !clip.ends_with("Block_reaction");
    return !isHit && !clip.starts_with("Ring_");
}

// Who takes a blow shakes in it.
void Tremble(Pose& pose) {
    auto time = float(std::fmod(Time::Now(), 1000));
    pose.Set(Pose::Hips, pose.Get(Pose::Hips) + glm::vec3(0, 0, std::sin(time * 150) * 0.02f));
}

}  // namespace

// His hands lie on the other one, or he lies in the other one's hands.
static void HoldEachOther(Pose& pose, const PoseTrack& track, float time, float begun, const RobotBody& own,
                          const RobotBody& other) {
    float share = 0;
    if (const PoseTrack::Grip* grip = track.GripAt(time, share))
        FistAim::Grip(pose, share * glm::smoothstep(0.0f, 0.15f, begun), own, other, *grip);
    if (track.heldTill <= 0) return;
    share = glm::smoothstep(track.heldFrom - 0.12f, track.heldFrom, time) *
            (1 - glm::smoothstep(track.heldTill, track.heldTill + 0.12f, time));
    FistAim::Lie(pose, share, own, other);
}

// Winners turn to the camera themselves, holds are filmed from all sides, and who is done for bends under it.
bool RobotBody::FacesOut(std::string_view clip) const {
    auto* fighter = Get<AnimationController>();
    return fighter && !clip.starts_with("Ring_") && fighter->GetState() != CharacterState::Intro &&
           !fighter->IsAboutToDie() && !fighter->IsInRipOffReaction() && !States::IsVictory(fighter->GetState());
}

// A moment of a clip.
Pose RobotBody::Moment(std::string_view clip, float seconds, float length) const {
    Pose pose = RobotMotion::At(clip, seconds, length, *look_, false);
    if (FacesOut(clip)) RobotMotion::FaceOut(pose);
    if (HasQuietArms(clip)) ArmRoom::Apply(pose, *look_);
    auto* fighter = Get<AnimationController>();
    if (fighter && States::IsVictory(fighter->GetState()))
        pose.Set(Pose::Head, pose.Get(Pose::Head) - glm::vec3(0, look_->beak, 0));
    return mirrored_ ? pose.Mirrored() : pose;
}

// Whoever has thrown the other one down looks at him, arms low, until he gets up.
void RobotBody::StandOver(Pose& pose) {
    auto* fighter = Get<AnimationController>();
    AnimationController* other = fighter ? fighter->Opponent().Get() : nullptr;
    bool isOver = other && other->IsDown() && (fighter->IsInIdle() || fighter->IsInMovement());
    over_ = std::clamp(over_ + (isOver ? 4 : -8) * Time::Delta(), 0.0f, 1.0f);
    if (over_ <= 0) return;
    Pose proud = Moment("StandsOver", 0);
    for (Pose::Slot slot : {Pose::LeftFoot, Pose::RightFoot, Pose::LeftToes, Pose::RightToes})
        proud.Set(slot, pose.Get(slot));
    pose = Pose::Mix(pose, proud, glm::smoothstep(0.0f, 1.0f, over_));
}

// Who may strike and doesn't weaves, calls the other one and shows his fists. Whatever he does next comes as from a
// guard.
void RobotBody::PassTime(Pose& pose, std::string_view clip) {
    auto* fighter = Get<AnimationController>();
    bool isWaiting = fighter && fighter->IsInIdle() && clip.ends_with("Stance") && over_ <= 0 && open_ <= 0;
    constexpr float begins = 0.35f, all = 0.65f;  // seconds in his guard
    waits_ = isWaiting ? std::min(waits_ + Time::Delta(), all) : 0;
    if (waits_ <= begins) return;
    const float length = PoseBook::Get().Find("Waits", look_->kind)->length;
    const double time = Time::Now() * look_->tempo + (mirrored_ ? 0.4 * length : 0);  // not both at once
    Pose lively = Moment("Waits", float(std::fmod(time, length)));
    for (Pose::Slot slot : {Pose::LeftFoot, Pose::RightFoot, Pose::LeftToes, Pose::RightToes})
        lively.Set(slot, pose.Get(slot));
    pose = Pose::Mix(pose, lively, glm::smoothstep(begins, all, waits_));
}

void RobotBody::Follow(MoveSetScriptZELT& moves) {
    auto* fighter = Get<AnimationController>();
    bool isStill = fighter && fighter->blows.IsStoppedByBlow() && !fighter->IsInReaction();
    const ClipRecord& clip = *moves.clips.Current();
    // It has met him in this moment, whatever follows from that.
    if (isMeeting_ && fighter->blows.IsStoppedByBlow() && moves.clips.Starts() != starts_) return Meet(*fighter);
    if (std::exchange(isStill_, isStill) && isStill) {
        fadeStart_ += Time::Delta();  // a movement that began meanwhile has all of its time afterwards
        Strike(whole_ = striking_, *fighter, clip);
        return SetPose(whole_);
    }
    // Who is hit begins to give way and hangs there with the fist on him, until all goes on.
    bool isHeld = fighter && fighter->blows.IsStoppedByBlow() && fighter->IsInReaction();
    if (isHeld && moves.clips.Starts() == starts_ && Time::Now() - fadeStart_ > 0.075) fadeStart_ += Time::Delta();
    const std::string& name = NameOf(clip);
    Pose shown = Moment(name, PoseTime(moves.clips, name), clip.length);
    Blend(shown, moves.clips);
    bool isOpen = fighter && fighter->blows.IsOpen() && clip.secondsPlayed > FistAim::LandsAt(*fighter);
    open_ = std::clamp(open_ + (isOpen ? 10 : -7) * Time::Delta(), 0.0f, 1.0f);
    if (IsGuarding(fighter)) open_ = 0;
    if (open_ > 0)  // its blow was guarded: it has lost its balance
        shown = Pose::Mix(shown, Moment("Stun", 0.3f), 0.8f * open_);
    StandOver(shown);
    PassTime(shown, name);
    shown_ = shown;
    atRest_ =
        std::clamp(atRest_ + (PoseBook::Get().Find(name, look_->kind)->loops ? 4 : -7) * Time::Delta(), 0.0f, 1.0f);
    RobotMotion::Breathe(shown, Time::Now(), *look_, atRest_);
    if (fighter) MeetOther(shown, *fighter, name, clip);
    else feet_.Apply(shown, transform(), look_->skeleton.legLength);
    if (isHeld) Tremble(shown);
    SetPose(whole_ = shown);
}

// What the other one's body asks of this one: room, a hold, the fist where it belongs.
void RobotBody::MeetOther(Pose& shown, AnimationController& fighter, const std::string& name, const ClipRecord& clip) {
    AnimationController* opponent = fighter.Opponent().Get();
    auto* other = opponent ? opponent->Get<RobotBody>() : nullptr;
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    bool isHeld = track.heldTill > 0 || !track.grips.empty();
    if (other && FacesOut(name) && !isHeld) room_.Apply(shown, *this, *other);
    Pose rhythm = shown;
    rhythm.Add(shown_, -1);  // it goes on by itself: the next clip doesn't take over from it
    float firm = fighter.IsInOffense() ? FistAim::Lands(fighter, clip.secondsPlayed) : 0;
    feet_.Apply(shown, transform(), look_->skeleton.legLength, firm);
    if (other && isHeld)
        HoldEachOther(shown, track, clip.secondsPlayed, float(Time::Now() - fadeStart_), *this, *other);
    if (States::IsVictory(fighter.GetState())) FistAim::ShowTrophy(shown, *this);
    striking_ = shown;
    Strike(shown, fighter, clip);
    for (Pose::Slot slot : {Pose::Hips, Pose::LeftHand, Pose::RightHand})
        shown_.Set(slot, shown.Get(slot) - rhythm.Get(slot));
}

// Also while both stand still in the blow: the fist stays on him who gives way.
void RobotBody::Strike(Pose& pose, AnimationController& fighter, const ClipRecord& clip) {
    bool isBlow = fighter.IsInOffense() || fighter.IsInSpecialMoveFail();
    float hit = isBlow ? FistAim::LandsAt(fighter) : clip.secondsPlayed;
    Pose struck = Moment(NameOf(clip), hit, clip.length);
    room_.Keep(struck, *this);
    fists_.Apply(pose, struck, *this, fighter, SecondsShown(fighter.myMoveSet->clips));
    float left = LandsIn(fighter, clip);
    isMeeting_ = left > 0 && left < 1.5f * Time::FrameSeconds;
    touching_ = pose;
    AnimationController* opponent = fighter.Opponent().Get();
    if (left > 0 && opponent && opponent->Get<RobotBody>()) FistAim::HoldBack(pose, left, *this, *opponent);
}

// Not through the arms of a guard that has stopped it.
void RobotBody::Meet(const AnimationController& fighter) {
    if (!std::exchange(isStill_, true)) {
        whole_ = touching_;
        if (IsGuarding(fighter.Opponent().Get())) FistAim::HoldBack(whole_, MetArms, *this, *fighter.Opponent());
        for (Pose::Slot hand : {Pose::LeftHand, Pose::RightHand}) shown_.Set(hand, whole_.Get(hand));
    }
    SetPose(whole_);
}

// Seconds until what it does counts; 0 for nothing, or when it has.
float RobotBody::LandsIn(const AnimationController& fighter, const ClipRecord& clip) const {
    float lands = fighter.IsInOffense() ? FistAim::LandsAt(fighter) : 0;
    for (const PoseTrack::Grip& grip : PoseBook::Get().Find(NameOf(clip), look_->kind)->grips)
        if (grip.isReaching) lands = grip.from;
    float pace = fighter.myMoveSet->clips.Speed() * clip.speed;
    return pace > 0 ? std::max((lands - clip.secondsPlayed) / pace, 0.0f) : 0;
}

void RobotBody::Hold(const LastBlow& blow) {
    last_ = blow;
    SetPose(InLastBlow(blow.since));
}

bool RobotBody::IsInLastBlow() const { return Time::Unscaled() < last_.till; }

void RobotBody::ShowLastBlow() {
    double now = Time::Unscaled();
    if (now >= last_.till + Goes || !last_.other) return;
    auto isOver = [](const RobotBody& robot) {
        auto* fighter = robot.Get<AnimationController>();
        return fighter->IsInRipOffAction() || fighter->IsInRipOffReaction() || States::IsVictory(fighter->GetState());
    };
    if (isOver(*this) || isOver(*last_.other)) last_.till = 0;
    float share = 1 - glm::smoothstep(0.0f, Goes, float(now - last_.till));
    SetPose(Pose::Mix(whole_, InLastBlow(now), share));
}

// Who is much smaller strikes a giant down to himself.
Pose RobotBody::InLastBlow(double now) {
    auto at = [&](std::string_view clip) { return RobotMotion::At(clip, float(now - last_.since), 0, *look_, false); };
    Pose held = at(fmt::format("{}{}", last_.gives ? "finish" : "finished", last_.kind));
    if (!last_.gives) {
        float taller = look_->HeightOf(RobotSkeleton::Head) / last_.other->Look().HeightOf(RobotSkeleton::Head);
        held = Pose::Mix(held, at("finishedlow"), glm::smoothstep(1.05f, 1.5f, taller));
    }
    RobotMotion::FaceOut(held);
    if (!last_.gives) held.Set(Pose::Head, held.Get(Pose::Head) - glm::vec3(0, look_->beak, 0));
    if (mirrored_) held = held.Mirrored();
    if (last_.gives) fists_.StretchOut(held, *this, *last_.other, last_.behind);
    return held;
}

// A blow that is slowed down, so that it is seen for long enough, is drawn back at once, waits there, and goes forward
// as quickly as any. The second key of a blow's movement is the fist drawn back.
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
    return secondsShown_ = isNew ? now : std::max(now, secondsShown_);  // a fist on its way doesn't go back
}

// In a ring fight nobody stands in his guard before he may act: who looks ready is.
float RobotBody::Returns(AnimationController& fighter, const ClipRecord& clip) const {
    const AnimationInfo* info = fighter.Info(fighter.GetState());
    const PoseTrack& track = *PoseBook::Get().Find(NameOf(clip), look_->kind);
    bool isBlow = fighter.IsInOffense(), isHit = fighter.IsInAttackReaction();
    if (!info || !(isBlow || isHit) || info->nextState == CharacterState::GetUp || track.keys.size() < 2)
        return clip.secondsPlayed;
    constexpr float Back = 0.5f;  // of the way, when he is free: the rest is his next movement's
    float from = isBlow ? FistAim::LandsAt(fighter) : track.keys[1].time;
    float till = isBlow ? info->animOverFrameTime : clip.length;
    if (clip.secondsPlayed <= from || till <= from) return clip.secondsPlayed;
    float share = std::min((clip.secondsPlayed - from) / (till - from), 1.0f);
    return from + (clip.length - from) * Back * share * share;
}

// Long legs walk in slower steps than short ones: no foot slips.
float RobotBody::PoseTime(const ClipPlayer& clips, const std::string& name) {
    const ClipRecord& clip = *clips.Current();
    if (clips.Starts() != starts_) startRound_ = clip.timesPlayed;
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    if (track.stride <= 0 || !clip.clip || clip.length <= 0) return SecondsShown(clips);
    float walked = clip.clip->Forward(clip.length) / clip.length;  // metres a second
    float rate = std::abs(walked) / (track.stride * look_->skeleton.legLength);
    return (clip.secondsPlayed + float(clip.timesPlayed - startRound_) * clip.length) * rate;
}

// Each clip takes over from what is shown, wherever that was: the difference fades.
void RobotBody::Blend(Pose& pose, const ClipPlayer& clips) {
    auto* fighter = Get<AnimationController>();
    if (clips.Starts() != starts_) {
        rest_ = starts_ ? shown_ : pose;
        rest_.Add(pose, -1);
        glm::vec3 extra = rest_.Get(Pose::Extra);
        extra.z -= std::round(extra.z / 360) * 360;  // who has whirled around does not whirl back
        rest_.Set(Pose::Extra, extra);
        for (Pose::Slot slot : {Pose::HipTurn, Pose::Chest, Pose::Head}) {  // nor who has turned over
            glm::vec3 turn = rest_.Get(slot);
            rest_.Set(slot, {std::remainder(turn.x, 360.0f), turn.y, turn.z});
        }
        if (fighter && fighter->IsInBlockReaction())  // what has stopped the blow is there at once
            for (Pose::Slot slot : {Pose::Chest, Pose::LeftHand, Pose::RightHand, Pose::Limbs})
                rest_.Set(slot, glm::vec3(0));
        starts_ = clips.Starts(), fadeStart_ = Time::Now();
        bool wasGuarding = std::exchange(isGuarding_, IsGuarding(fighter));
        isRising_ = isGuarding_ && fighter->IsInBlock() && !fighter->IsUserRobot() && !IsHurried(*fighter);
        isSudden_ = (isGuarding_ && !isRising_) || (wasGuarding && !fighter->IsInOffense());
    }
    auto since = float(Time::Now() - fadeStart_);
    float fade = clips.FadeSeconds();
    if (isSudden_) fade = std::min(fade, isGuarding_ ? float(GivesWay) : Blows::GuardSinks);
    else if (isRising_ && fighter->IsEnabled()) fade = Rises;
    if (since >= fade) return;
    float share = since / fade;  // an opponent's arms are hardly up before they stop a blow
    pose.Add(rest_, 1 - (isRising_ ? share * share : glm::smoothstep(0.0f, 1.0f, share)));
}
