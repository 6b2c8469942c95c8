#include "fight/body/RobotBody.h"

#include <glm/glm.hpp>

#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/body/FloorMarks.h"
#include "fight/body/OrbController.h"
#include "fight/body/RobotDebris.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/body/ZaderArmController.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

namespace {

// Places where weapons hang and effects begin, as shares of the height.
using B = RobotSkeleton;
constexpr struct {
    std::string_view name;
    int bone;
    glm::vec3 at;
} Points[] = {{"Robot L Toe0", B::LFoot, {0, -0.03f, 0.08f}},
              {"Robot R Toe0", B::RFoot, {0, -0.03f, 0.08f}},
              {"Robot L Hand Weapon Dummy", B::LHand, {0, -0.05f, 0}},
              {"Robot R Hand Weapon Dummy", B::RHand, {0, -0.05f, 0}},
              {"Robot L Clavicle Weapon Dummy", B::LClavicle, {0, 0.05f, 0}},
              {"Robot R Clavicle Weapon Dummy", B::RClavicle, {0, 0.05f, 0}},
              {"Robot L Forearm Weapon Dummy", B::LForearm, {0, -0.08f, 0}},
              {"UpperSpine Weapon Dummy", B::Spine2, {0, 0.12f, -0.1f}},
              {"Robot Spine2 Weapon Dummy", B::Spine2, {0, 0.06f, -0.12f}}};

constexpr double GivesWay = 0.03;            // seconds
constexpr float Comes = 0.07f, Goes = 0.5f;  // to the last blow's full stretch, and from it, in real time

// Who takes a blow shakes in it.
void Tremble(Pose& pose) {
    auto time = float(std::fmod(Time::Now(), 1000));
    pose.Set(Pose::Hips, pose.Get(Pose::Hips) + glm::vec3(0, 0, std::sin(time * 150) * 0.02f));
}

}  // namespace

void RobotPiece::AddTo(engine::DrawList& list) {
    if (isLost) return;
    Color shown = glow.a > rim.a ? glow : rim;
    for (const Solid& solid : solids) list.Add(*solid.mesh, *solid.paint, transform().World(), tint, shown);
}

RobotBody::RobotBody(const std::string& lookName) : look_(RobotLook::Find(lookName)), joints_(RobotLook::Holders) {
    constexpr Color outline{0.62f, 0.72f, 0.9f, 0.16f};  // dark robots are told from a dark hall
    for (auto& [name, paint] : look_->paints.All()) {
        auto own = paints_.emplace(name, Make<engine::Material>(*paint)).first->second;
        if (!own->Has("_RimColor")) own->Set("_RimColor", outline);
        own->Set("_Seams", 1);
    }
    Build();
}

const RobotLook& RobotBody::Look() const { return *look_; }

void RobotBody::Build() {
    for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone) {
        int parent = RobotSkeleton::Parent(bone);
        SceneObject* above = parent == RobotSkeleton::None ? &Object() : joints_[parent].Get();
        SceneObject* joint = SceneObject::New(std::string(RobotSkeleton::Name(bone)), above);
        joint->transform.SetLocalPosition(look_->skeleton.rest[bone]);
        joints_[bone] = joint;
    }
    for (auto& [name, bone, at] : Points)
        SceneObject::New(std::string(name), joints_[bone].Get())->transform.SetLocalPosition(at * look_->height);
    for (int foot : {B::LFoot, B::RFoot})
        SceneObject::New(foot == B::LFoot ? "ShadowBlobLFoot" : "ShadowBlobRFoot", joints_[foot].Get())
            ->Add<FootShadow>(look_->height * 0.5f, 1.2f);
    for (int part : {B::Pelvis, B::Spine2, B::Head, B::LHand, B::RHand, B::LCalf, B::RCalf})  // of who lies or kneels
        joints_[part]->Add<FootShadow>(look_->height * (part == B::Spine2 ? 0.6f : 0.42f), look_->height * 0.22f);
    for (auto& [name, bone, at] : look_->points)
        SceneObject::New(name, joints_[bone].Get())->transform.SetLocalPosition(at);
    bool hasOrbs = std::ranges::any_of(look_->pieces, [](auto& piece) { return piece.bone >= RobotLook::LOrb; });
    if (hasOrbs) AddOrbs();
    std::map<const engine::Material*, Ptr<engine::Material>> own;
    for (auto& [name, paint] : look_->paints.All()) own.emplace(paint.Get(), paints_.at(name));
    std::map<std::pair<int, int>, RobotPiece*> made;
    for (const RobotLook::Piece& piece : look_->pieces) {
        RobotPiece*& shown = made[{piece.bone, piece.loose}];
        if (!shown) {
            SceneObject* holder = joints_[piece.bone].Get();
            if (piece.loose) holder = SceneObject::New("Loose" + std::to_string(piece.loose), holder);
            shown = holder->Add<RobotPiece>();
            shown->loose = piece.loose;
            pieces_.push_back(shown);
        }
        shown->solids.push_back({piece.mesh, own.at(piece.paint.Get())});
    }
    if (look_->lowerArms != 0) AddLowerArms();
}

// They float behind the shoulders and come along a little late.
void RobotBody::AddOrbs() {
    auto* orbs = Object().Add<OrbController>();
    orbs->baseObject = joints_[B::Spine2];
    for (int orb : {RobotLook::LOrb, RobotLook::ROrb}) {
        bool left = orb == RobotLook::LOrb;
        SceneObject* object = SceneObject::New(left ? "Left Orb" : "Right Orb", &Object());
        glm::vec3 beside = look_->height * glm::vec3(left ? -0.24f : 0.24f, 0.17f, -0.09f);
        object->transform.SetPosition(joints_[B::Spine2]->transform.ToWorld(beside));
        joints_[orb] = object;
        (left ? orbs->leftOrb : orbs->rightOrb) = object;
    }
    orbs->leftOrbAmplitude = orbs->rightOrbAmplitude = look_->height * glm::vec3(0.004f, 0.012f, 0.004f);
    orbs->leftOrbFrequency = {1.3f, 2.1f, 1.7f}, orbs->rightOrbFrequency = {1.6f, 1.8f, 1.4f};
}

// A second pair below the first, with the same solids, that does what the first has just done.
void RobotBody::AddLowerArms() {
    auto* arms = Object().Add<ZaderArmController>();
    auto build = [&](int first, Ref<SceneObject>* lower) {
        SceneObject* above = joints_[B::Spine1].Get();
        glm::vec3 at = look_->skeleton.rest[first] + look_->skeleton.rest[first - 1];
        for (int i = 0; i < 3; ++i) {
            SceneObject* joint = SceneObject::New(std::string(B::Name(first + i)) + " Lower", above);
            joint->transform.SetLocalPosition(i ? look_->skeleton.rest[first + i] : at * glm::vec3(0.86f, 0.3f, 1));
            if (auto* own = joints_[first + i]->Get<RobotPiece>()) {
                auto* piece = joint->Add<RobotPiece>();
                piece->solids = own->solids;
                pieces_.push_back(piece);
            }
            above = joint, lower[i] = joint;
        }
    };
    Ref<SceneObject> left[3], right[3];
    build(B::LUpperArm, left), build(B::RUpperArm, right);
    arms->lUpperArm = joints_[B::LUpperArm], arms->lForearm = joints_[B::LForearm], arms->lHand = joints_[B::LHand];
    arms->rUpperArm = joints_[B::RUpperArm], arms->rForearm = joints_[B::RForearm], arms->rHand = joints_[B::RHand];
    arms->lUpperArmLower = left[0], arms->lForearmLower = left[1], arms->lHandLower = left[2];
    arms->rUpperArmLower = right[0], arms->rForearmLower = right[1], arms->rHandLower = right[2];
    arms->lOffset = {look_->lowerArms, 0, -look_->lowerArms}, arms->rOffset = {look_->lowerArms, 0, look_->lowerArms};
}

Ptr<engine::Material> RobotBody::Paint(std::string_view name) const {
    auto found = paints_.find(name);
    return found == paints_.end() ? nullptr : found->second;
}

void RobotBody::Play(std::string_view clip) { clip_ = clip, clipStart_ = Time::Now(), still_ = -1; }
void RobotBody::Show(std::string_view clip, float seconds) {
    clip_ = clip, still_ = seconds;
    SetPose(RobotMotion::At(clip_, still_, 0, *look_, mirrored_));
    if (auto* arms = Get<ZaderArmController>())
        arms->LateUpdate();  // a still picture has no frames that would move them
}

void RobotBody::SetPose(const Pose& pose) {
    RobotSkeleton::Turned turned = look_->skeleton.Solve(pose);
    for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
        if (SceneObject* joint = joints_[bone].Get()) joint->transform.SetLocalRotation(turned.turns[bone]);
    if (SceneObject* pelvis = joints_[RobotSkeleton::Pelvis].Get()) pelvis->transform.SetLocalPosition(turned.pelvis);
}

// His hands lie on the other one, or he lies in the other one's hands.
static void HoldEachOther(Pose& pose, const PoseTrack& track, float time, float begun, const RobotBody& own,
                          const RobotBody& other) {
    float share = 0;
    if (const PoseTrack::Grip* grip = track.GripAt(time, share))
        FistAim::Grip(pose, share * glm::smoothstep(0.0f, 0.15f, begun), own, other, grip->joints);
    if (track.heldTill <= 0) return;
    share = glm::smoothstep(track.heldFrom - 0.12f, track.heldFrom, time) *
            (1 - glm::smoothstep(track.heldTill, track.heldTill + 0.12f, time));
    FistAim::Lie(pose, share, own, other);
}

// Winners turn to the camera themselves, and holds are filmed from all sides.
bool RobotBody::FacesOut(std::string_view clip) const {
    auto* fighter = Get<AnimationController>();
    return fighter && !clip.starts_with("Ring_") && fighter->GetState() != CharacterState::Intro &&
           !States::IsVictory(fighter->GetState());
}

// A moment of a clip of the fight.
Pose RobotBody::Fighting(std::string_view clip, float seconds, float length) const {
    Pose pose = RobotMotion::At(clip, seconds, length, *look_, false);
    if (FacesOut(clip)) RobotMotion::FaceOut(pose);
    return mirrored_ ? pose.Mirrored() : pose;
}

// Whoever has thrown the other one down looks at him, arms low, until he gets up.
void RobotBody::StandOver(Pose& pose) {
    auto* fighter = Get<AnimationController>();
    AnimationController* other = fighter ? fighter->opponentAnimController.Get() : nullptr;
    bool isOver = other && other->IsDown() && (fighter->IsInIdle() || fighter->IsInMovement());
    over_ = std::clamp(over_ + (isOver ? 4 : -8) * Time::Delta(), 0.0f, 1.0f);
    if (over_ <= 0) return;
    Pose proud = Fighting("StandsOver", 0);
    for (Pose::Slot slot : {Pose::LeftFoot, Pose::RightFoot, Pose::LeftToes, Pose::RightToes})
        proud.Set(slot, pose.Get(slot));
    pose = Pose::Mix(pose, proud, glm::smoothstep(0.0f, 1.0f, over_));
}

void RobotBody::Follow(MoveSetScriptZELT& moves) {
    auto* fighter = Get<AnimationController>();
    bool isStill = fighter && fighter->blows.IsStoppedByBlow() && !fighter->IsInReaction();
    if (std::exchange(isStill_, isStill) && isStill) {
        fadeStart_ += Time::Delta();  // a movement that began meanwhile has all of its time afterwards
        return;
    }
    // Who is hit begins to give way and hangs there with the fist on him, until all goes on.
    bool isHeld = fighter && fighter->blows.IsStoppedByBlow() && fighter->IsInReaction();
    if (isHeld && moves.clips.Starts() == starts_ && Time::Now() - fadeStart_ > GivesWay) fadeStart_ += Time::Delta();
    const ClipRecord& clip = *moves.clips.Current();
    const std::string& own = clip.clip ? clip.clip->Name : clip.clipName;
    const std::string& name = own.empty() ? clip.clipName : own;
    Pose shown = Fighting(name, PoseTime(moves.clips, name), clip.length);
    Blend(shown, moves.clips);
    open_ = std::clamp(open_ + (fighter && fighter->blows.IsOpen() ? 10 : -7) * Time::Delta(), 0.0f, 1.0f);
    if (open_ > 0)  // its blow was guarded: it has lost its balance
        shown = Pose::Mix(shown, Fighting("Stun", 0.3f), 0.8f * open_);
    StandOver(shown);
    shown_ = shown;
    atRest_ =
        std::clamp(atRest_ + (PoseBook::Get().Find(name, look_->kind)->loops ? 4 : -7) * Time::Delta(), 0.0f, 1.0f);
    RobotMotion::Breathe(shown, Time::Now(), *look_, atRest_);
    Pose rhythm = shown;
    rhythm.Add(shown_, -1);  // it goes on by itself: the next clip doesn't take over from it
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    bool isWithOther = track.heldTill > 0 || !track.grips.empty();
    AnimationController* opponent = fighter ? fighter->opponentAnimController.Get() : nullptr;
    auto* other = opponent ? opponent->Get<RobotBody>() : nullptr;
    if (other && FacesOut(name) && !States::IsStaged(fighter->GetState())) room_.Apply(shown, *this, *other);
    feet_.Apply(shown, transform(), look_->skeleton.legLength);
    if (other && isWithOther)
        HoldEachOther(shown, track, clip.secondsPlayed, float(Time::Now() - fadeStart_), *this, *other);
    if (fighter && States::IsOneOf(fighter->GetState(), CharacterState::Win, CharacterState::TitleVictory))
        FistAim::ShowTrophy(shown, *this, clip.secondsPlayed);
    if (fighter) {
        float hit = fighter->IsInOffense() ? fighter->HitFrameTime() : clip.secondsPlayed;
        fists_.Apply(shown, Fighting(name, hit, clip.length), *this, *fighter);
        for (Pose::Slot slot : {Pose::Hips, Pose::LeftHand, Pose::RightHand})
            shown_.Set(slot, shown.Get(slot) - rhythm.Get(slot));
        if (isHeld) Tremble(shown);
    }
    SetPose(whole_ = shown);
}

void RobotBody::HoldLastBlow(float seconds) {
    auto* fighter = Get<AnimationController>();
    auto* moves = Get<MoveSetScriptZELT>();
    if (!fighter || !moves || !moves->clips.Current()) return;
    bool gives = fighter->IsInOffense() || fighter->IsInSpecialMoveSuccess();
    if (!gives && !fighter->IsInReaction()) return;
    bool isScene = States::IsStaged(fighter->GetState());  // it is cut to this moment
    std::string clip = isScene ? "LeftPunch_special" : moves->clips.Current()->clipName;
    heldClip_ = clip.substr(0, clip.rfind('_')) + (gives ? "_finish" : "_finished");
    heldSince_ = Time::Unscaled() - (isScene ? Comes : 0), heldTill_ = heldSince_ + seconds;
    blow_ = gives ? fighter->GetState() : CharacterState::None;
}

void RobotBody::ShowLastBlow() {
    double now = Time::Unscaled();
    auto* fighter = Get<AnimationController>();
    AnimationController* opponent = fighter ? fighter->opponentAnimController.Get() : nullptr;
    if (now >= heldTill_ + Goes || !opponent) return;
    auto isOver = [](const AnimationController& robot) {
        return robot.IsInRipOffAction() || robot.IsInRipOffReaction() || States::IsVictory(robot.GetState());
    };
    if (isOver(*fighter) || isOver(*opponent)) heldTill_ = 0;
    Pose held = RobotMotion::At(heldClip_, float(now - heldSince_), 0, *look_, false);
    RobotMotion::FaceOut(held);
    if (mirrored_) held = held.Mirrored();
    if (auto* other = opponent->Get<RobotBody>(); blow_ != CharacterState::None && other)
        fists_.StretchOut(held, *this, *other, blow_);
    float share = glm::smoothstep(0.0f, Comes, float(now - heldSince_)) *
                  (1 - glm::smoothstep(0.0f, Goes, float(now - heldTill_)));
    SetPose(Pose::Mix(whole_, held, share));
}

// Long legs walk in slower steps than short ones: no foot slips.
float RobotBody::PoseTime(const ClipPlayer& clips, const std::string& name) {
    const ClipRecord& clip = *clips.Current();
    if (clips.Starts() != starts_) startRound_ = clip.timesPlayed;
    const PoseTrack& track = *PoseBook::Get().Find(name, look_->kind);
    if (track.stride <= 0 || !clip.clip || clip.length <= 0) return clip.secondsPlayed;
    float walked = clip.clip->Forward(clip.length) / clip.length;  // metres a second
    float rate = std::abs(walked) / (track.stride * look_->skeleton.legLength);
    return (clip.secondsPlayed + float(clip.timesPlayed - startRound_) * clip.length) * rate;
}

// Each clip takes over from what is shown, wherever that was: the difference fades.
void RobotBody::Blend(Pose& pose, const ClipPlayer& clips) {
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
        starts_ = clips.Starts(), fadeStart_ = Time::Now();
    }
    auto since = float(Time::Now() - fadeStart_);
    if (since < clips.FadeSeconds()) pose.Add(rest_, 1 - glm::smoothstep(0.0f, clips.FadeSeconds(), since));
}

void RobotBody::LateUpdate() {
    if (auto* moves = Get<MoveSetScriptZELT>(); moves && moves->clips.Current()) {
        Follow(*moves);
        ShowLastBlow();
    } else if (still_ < 0) {
        Pose pose = RobotMotion::At(clip_, float(Time::Now() - clipStart_), 0, *look_, mirrored_);
        RobotMotion::Breathe(pose, Time::Now(), *look_);
        SetPose(pose);
    }
    ShowLamps();
}

void RobotBody::ShowLamps() {
    float left = float(flashEnd_ - Time::Now()) / flashLength_;
    Color glow = left > 0 ? flash_.WithAlpha(flash_.a * left * left) : Color::Clear;
    for (auto& piece : pieces_)
        if (piece) piece->glow = glow;
    const engine::Material& own = *look_->paints.All().at("light");
    float lit = 1 + 0.08f * std::sin(float(std::fmod(Time::Now(), 1000)) * 5);
    if (health_ < 0.2f) lit = Random::Show.Chance(0.35f) ? 0.15f : 1.2f;
    if (health_ <= 0) lit = Time::Unscaled() < heldTill_ ? 1.6f : 0.04f;
    paints_.at("light")->Set("_Emission", own.GetVector("_Emission") * lit);
}

void RobotBody::Flash(const Color& color, float seconds) {
    flash_ = color, flashLength_ = std::max(seconds, 0.01f), flashEnd_ = Time::Now() + flashLength_;
}

void RobotBody::SetHealth(float share) {
    if (share > health_ + 0.25f) Restore();  // a new round
    int before = int((1 - health_) * float(look_->looseParts)), now = int((1 - share) * float(look_->looseParts));
    health_ = share;
    if (std::abs(share - wornAt_) > 0.02f) ShowWear();
    if (now > before) LoseParts(now - before, transform().Forward() * -2.0f);
}

// Barely to be seen at first, and at its end the robot is a wreck, still in its own colours.
void RobotBody::ShowWear() {
    wornAt_ = health_;
    float hurt = glm::clamp((0.85f - health_) / 0.85f, 0.0f, 1.0f);
    for (auto& [name, paint] : look_->paints.All()) {
        if (name == "light") continue;
        engine::Material& own = *paints_.at(name);
        own.Set("_Wear", std::min(paint->GetFloat("_Wear") + hurt * 0.4f, 1.0f));
        own.Set("_Dirt", std::min(paint->GetFloat("_Dirt") + hurt * hurt * 0.2f, 1.0f));
    }
}

void RobotBody::SetSide(const Color& color) {
    const Color rim = engine::Lerp(color, {0.7f, 0.8f, 1}, 0.75f);  // as from lamps behind it
    for (auto& [name, paint] : paints_) paint->Set("_RimColor", rim.WithAlpha(0.2f));
    Object().Add<SideRing>(color.WithAlpha(0.55f), look_->height * 0.62f);
}

void RobotBody::LoseParts(int count, glm::vec3 push) {
    std::vector<RobotPiece*> hanging;
    for (auto& piece : pieces_)
        if (piece && piece->loose && !piece->isLost) hanging.push_back(piece.Get());
    while (count-- > 0 && !hanging.empty()) {
        RobotPiece* lost = Random::Show.Pick(hanging);
        std::erase(hanging, lost);
        lost->isLost = true;
        RobotDebris::Throw(*lost, push);
    }
}

void RobotBody::Restore() {
    health_ = 1;
    ShowWear();
    for (auto& piece : pieces_)
        if (piece) piece->isLost = false;
}
