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
#include "fight/fighter/MoveSetScriptZELT.h"

namespace {

// Places where weapons hang and effects begin, as shares of the robot's height.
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

// The light around the outline is stronger for dark robots, which would disappear in a dark hall.
float RimOf(const RobotLook& look) {
    Color own = look.paints.All().at("main")->GetColor("_Color");
    return glm::mix(0.4f, 0.16f, std::min(std::max({own.r, own.g, own.b}) * 2, 1.0f));
}

}  // namespace

RobotBody::RobotBody(const std::string& lookName) : look_(RobotLook::Find(lookName)), joints_(RobotLook::Holders) {
    const Color outline{0.62f, 0.72f, 0.9f, RimOf(*look_)};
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
    for (int part : {B::Pelvis, B::Spine2, B::Head, B::LHand, B::RHand, B::LCalf, B::RCalf})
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
}

// The second pair of arms repeats the moves of the first pair a little later. It is added after the body, so that it
// reads each pose once the body has taken it.
void RobotBody::Created() {
    if (look_->lowerArms != 0) AddLowerArms();
}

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

void RobotBody::Play(std::string_view clip) { clip_ = clip, clipStart_ = Time::Now(), stillAt_ = -1; }
void RobotBody::Show(std::string_view clip, float seconds) {
    clip_ = clip, stillAt_ = seconds;
    SetPose(PoseAt(clip_, stillAt_));
    if (auto* arms = Get<ZaderArmController>()) arms->LateUpdate();
}

void RobotBody::SetPose(const Pose& pose) {
    RobotSkeleton::Turned turned = look_->skeleton.Solve(pose);
    for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
        if (SceneObject* joint = joints_[bone].Get()) joint->transform.SetLocalRotation(turned.turns[bone]);
    if (SceneObject* pelvis = joints_[RobotSkeleton::Pelvis].Get()) pelvis->transform.SetLocalPosition(turned.pelvis);
}

void RobotBody::LateUpdate() {
    if (auto* moves = Get<MoveSetScriptZELT>(); moves && moves->clips.Current()) {
        Follow(*moves);
        ShowLastBlow();
    } else if (stillAt_ < 0) {
        Pose pose = PoseAt(clip_, float(Time::Now() - clipStart_));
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
    if (health_ <= 0) lit = 0.04f;
    if (IsInLastBlow()) lit = 1.6f;
    paints_.at("light")->Set("_Emission", own.GetVector("_Emission") * lit);
}

void RobotBody::Flash(const Color& color, float seconds) {
    flash_ = color, flashLength_ = std::max(seconds, 0.01f), flashEnd_ = Time::Now() + flashLength_;
}

void RobotBody::SetHealth(float share) {
    if (IsInLastBlow()) return;  // no new damage is shown during the hit that decides the fight
    if (!std::exchange(hasHealthBeenSet_, true)) return StandHurt(share);
    if (share > health_ + 0.25f) Restore();
    int before = LostAt(health_), now = LostAt(share);
    health_ = share;
    if (std::abs(share - wornAt_) > 0.02f) ShowWear();
    if (now > before) LoseParts(now - before, transform().Forward() * -2.0f);
}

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
    const Color rim = engine::Lerp(color, {0.7f, 0.8f, 1}, 0.75f);
    for (auto& [name, paint] : paints_) paint->Set("_RimColor", rim.WithAlpha(RimOf(*look_) * 1.25f));
    Object().Add<SideRing>(color.WithAlpha(0.55f), look_->height * 0.62f, *joints_[B::Pelvis]);
}

int RobotBody::LostAt(float health) const { return int((1 - health) * float(look_->looseParts)); }

// The parts always come off in the same order, so that the other screens show the robot as the fight has left it.
std::vector<RobotPiece*> RobotBody::TakeOff(int count) {
    std::vector<RobotPiece*> off;
    for (auto& piece : pieces_)
        if (int(off.size()) < count && piece && piece->loose && !std::exchange(piece->isLost, true))
            off.push_back(piece.Get());
    return off;
}

void RobotBody::LoseParts(int count, glm::vec3 push) {
    for (RobotPiece* lost : TakeOff(count)) RobotDebris::Throw(*lost, push);
}

void RobotBody::StandHurt(float share) {
    Restore();
    health_ = share;
    ShowWear();
    TakeOff(LostAt(share));
}

void RobotBody::Restore() {
    health_ = 1;
    ShowWear();
    for (auto& piece : pieces_)
        if (piece) piece->isLost = false;
}
