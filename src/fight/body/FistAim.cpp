#include "fight/body/FistAim.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/render/Mesh.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/CollisionController.h"

namespace {

using S = RobotSkeleton;
// Metres by which a fist is moved at most: in normal attacks, and in special moves.
constexpr float AttackReach = 1.5f, SpecialReach = 0.75f;
constexpr float HipReach = 0.45f;      // metres that the hips alone can move a fist
constexpr float StopsBefore = 0.2f;    // metres before the opponent at which an attack that falls short ends
constexpr float HipsHoldBack = 0.55f;  // metres by which the hips stay back at most in an attack that falls short
// Metres by which a fist sinks into the opponent's trunk. It stops just before a head, so that the face stays visible.
constexpr float SinksIn = 0.03f, SinksIntoHead = -0.09f;
constexpr float BesideReach = 0.15f;

int TargetOf(CharacterState blow) {
    using enum CharacterState;
    if (States::IsOneOf(blow, LeftLowercut, RightLowercut)) return S::Spine1;
    return blow == AggressiveRightPunch ? S::Spine2 : S::Head;
}

// The highest joint, from `bone` downwards, that a small robot's fist reaches on a tall one. An arm that is raised
// further would hide the small robot's own face.
int WithinReach(int bone, const RobotLook& own, const RobotLook& other) {
    float highest = own.HeightOf(S::LUpperArm) + 0.4f * own.skeleton.armLength;
    for (int lower : {S::Spine2, S::Spine1, S::Pelvis})
        if (lower < bone && other.HeightOf(bone) > highest) bone = lower;
    return bone;
}

float Stretch(const Pose& pose, Pose::Slot hand) { return glm::length(pose.Get(hand)); }

glm::vec3 AtMost(glm::vec3 move, float length) {
    return move * std::min(1.0f, length / std::max(glm::length(move), 1e-3f));
}

std::vector<RobotPiece*> ShownPieces(const SceneObject& joint) {
    std::vector<RobotPiece*> pieces = joint.GetAllInChildren<RobotPiece>();
    std::erase_if(pieces, [](auto* piece) { return piece->isLost; });
    return pieces;
}

// The point at which a fist from this direction meets the opponent's head, which may be turned.
glm::vec3 HeadSurface(const RobotBody& other, glm::vec3 way, glm::vec3 aside) {
    SceneObject& head = *other.Joint(S::Head);
    const glm::mat4& world = head.transform.World();
    float height = other.Look().height, nearest = 0;
    glm::vec3 middle = head.transform.ToWorld({0, height * 0.04f, 0}) + aside;
    for (const RobotPiece* piece : ShownPieces(head))
        for (auto& solid : piece->solids)
            for (auto& corner : solid.mesh->Vertices()) {
                glm::vec3 off = glm::vec3(world * glm::vec4(corner.place, 1)) - middle;
                float along = glm::dot(off, way);
                if (along < nearest && glm::length(off - way * along) < height * 0.035f) nearest = along;
            }
    return middle + way * nearest;
}

float Reaches(const RobotLook::Bulk& bulk, const engine::Transform& joint, glm::vec3 way) {
    glm::vec3 share = glm::abs(glm::inverse(joint.Rotation()) * way) / glm::max(bulk.half, glm::vec3(0.01f));
    return 1 / std::max({share.x, share.y, share.z, 1e-3f});
}

// The point of the opponent's surface that faces the attack. A wide fist is also stopped by what is above and below it.
glm::vec3 Surface(const RobotBody& other, int bone, glm::vec3 way, float fist) {
    if (bone == S::Head) return HeadSurface(other, way, glm::vec3(0));
    glm::vec3 at = other.Joint(bone)->transform.Position();
    float before = other.Look().Depth(bone);
    for (int part : {S::Pelvis, S::Spine, S::Spine1, S::Spine2}) {
        const RobotLook::Bulk& bulk = other.Look().BulkOf(part);
        const engine::Transform& joint = other.Joint(part)->transform;
        glm::vec3 off = at - joint.ToWorld(bulk.middle);
        if (std::abs(off.y) < bulk.half.y + fist)
            before = std::max(before, glm::dot(off, way) + Reaches(bulk, joint, way));
    }
    return at - way * before;
}

float HandLength(const RobotBody& own, int hand) {
    float length = 0;
    for (const RobotPiece* piece : ShownPieces(*own.Joint(hand)))
        for (auto& solid : piece->solids) length = std::max(length, -solid.mesh->Low().y);
    return length;
}

float FistOf(const RobotBody& own, int hand) { return std::min(HandLength(own, hand), own.Look().Depth(S::RHand)); }

// Whether the fist may touch the opponent: only if the attack hits or is guarded.
bool IsInReach(const AnimationController& fighter, bool isDue) {
    const AnimationController& other = *fighter.Opponent();
    if (fighter.IsInSpecialMoveFail()) return fighter.specials.WillBeGuarded();
    bool isOpenTo = !other.IsDown() &&
                    CollisionController::GetReactionState(fighter.GetState(), other.GetState()) != CharacterState::None;
    if (fighter.IsEnabled()) return isDue ? fighter.blows.IsStoppedByBlow() : fighter.footing.WillReach() && isOpenTo;
    // In ring fights, robots don't step forward for an attack. It hits from any distance at which it may begin.
    const MoveData* move = fighter.robotCategory ? fighter.robotCategory->GetMove(fighter.GetState()) : nullptr;
    return !move || move->IsInRange(fighter.footing.OpponentDistance() - BesideReach);
}

// How far the hand extends in this direction, with what it holds, such as a hook or a shovel.
float AheadOfHand(const RobotBody& own, int hand, glm::vec3 way) {
    const engine::Transform& joint = own.Joint(hand)->transform;
    glm::vec3 at = joint.Position();
    float ahead = own.Look().Depth(hand);
    for (const RobotPiece* piece : ShownPieces(*own.Joint(hand))) {
        const glm::mat4& world = piece->transform().World();
        for (auto& solid : piece->solids)
            for (auto& corner : solid.mesh->Vertices())
                ahead = std::max(ahead, glm::dot(glm::vec3(world * glm::vec4(corner.place, 1)) - at, way));
    }
    return ahead;
}

// How far a fist at `hand` would be beyond the place where it has to stop, `before` metres before the opponent.
float TooNear(glm::vec3 hand, float fist, glm::vec3 way, const RobotBody& other, bool isGuarded,
              float before = StopsBefore) {
    float beyond = 0;
    for (int bone :
         {S::Pelvis, S::Spine, S::Spine1, S::Spine2, S::Neck, S::Head, S::LForearm, S::LHand, S::RForearm, S::RHand}) {
        if (bone >= S::LClavicle && !isGuarded) break;
        const glm::mat4& world = other.Joint(bone)->transform.World();
        for (const RobotPiece* piece : other.Joint(bone)->GetAll<RobotPiece>())
            for (auto& solid : piece->solids)
                for (auto& corner : solid.mesh->Vertices()) {
                    glm::vec3 off = hand - glm::vec3(world * glm::vec4(corner.place, 1));
                    if (std::abs(off.y) < fist + 0.1f) beyond = std::max(beyond, glm::dot(off, way) + fist + before);
                }
    }
    return beyond;
}

// An attack that falls short is shown with a stretched arm, so the robot keeps its hips back.
void KeepBack(Pose& pose, float beyond, float since, const RobotSkeleton& build) {
    float share = glm::smoothstep(-0.15f, -0.02f, since) * (1 - glm::smoothstep(0.06f, 0.3f, since));
    glm::vec3 hips = pose.Get(Pose::Hips);
    hips.z -= std::min(beyond, HipsHoldBack) * share / build.legLength;
    pose.Set(Pose::Hips, hips);
}

int OtherSide(int bone) {
    constexpr int arm = S::RClavicle - S::LClavicle, leg = S::RThigh - S::LThigh;
    if (bone >= S::LThigh) return bone < S::RThigh ? bone + leg : bone - leg;
    if (bone >= S::LClavicle) return bone < S::RClavicle ? bone + arm : bone - arm;
    return bone;
}

float DepthInTrunk(glm::vec3 hand, float fist, glm::vec3 way, const RobotBody& other) {
    glm::vec3 chest = Surface(other, S::Spine2, way, 0);
    float height = other.Look().height;
    bool isInside =
        std::abs(hand.z - chest.z) < 0.11f * height && hand.y > 0.4f * chest.y && hand.y < chest.y + 0.25f * height;
    return isInside ? std::max(glm::dot(hand - chest, way) + fist, 0.0f) : 0;
}

void Move(Pose& pose, glm::vec3 metres, const RobotSkeleton& build) {
    for (Pose::Slot slot : {Pose::Hips, Pose::LeftFoot, Pose::RightFoot})
        pose.Set(slot, pose.Get(slot) + metres / build.legLength);
}

Pose::Slot FootAhead(const Pose& pose) {
    return pose.Get(Pose::RightFoot).z > pose.Get(Pose::LeftFoot).z ? Pose::RightFoot : Pose::LeftFoot;
}

// If the arm is too short for `wanted`, the hips and the front foot move first, and then the whole robot.
void PutHand(Pose& pose, Pose::Slot slot, glm::vec3 wanted, float missing, float ofHips, const RobotSkeleton& build) {
    if (missing > 0) {
        float leans = std::min(missing, HipReach) * ofHips / build.legLength;
        for (Pose::Slot part : {Pose::Hips, FootAhead(pose)}) pose.Set(part, pose.Get(part) + glm::vec3(0, 0, leans));
        Move(pose, {0, 0, std::max(missing - HipReach, 0.0f) * ofHips}, build);
        float length = glm::length(wanted);
        wanted *= std::max(length - missing / build.armLength, std::min(length, 0.9f)) / length;
    }
    pose.Set(slot, wanted);
}

}  // namespace

void FistAim::StandBack(Pose& pose, float time, const RobotBody& own, const RobotBody& other) {
    constexpr float most = 0.8f, begins = 0.15f, returns = 1.7f, returned = 2.4f;
    const RobotSkeleton& build = own.Look().skeleton;
    const float apart = own.transform().ToLocal(other.transform().Position()).z;
    const float wanted = build.armLength + 1.6f * (own.Look().Depth(S::Spine2) + other.Look().Depth(S::Spine2));
    const float back = glm::clamp(wanted - apart, 0.0f, most);
    Move(pose, {0, 0, -back * glm::smoothstep(0.0f, begins, time) * (1 - glm::smoothstep(returns, returned, time))},
         build);
}

void FistAim::Grip(Pose& pose, float share, const RobotBody& own, const RobotBody& other, const PoseTrack::Grip& grip) {
    std::array joints{S::Find(grip.joints[0]), S::Find(grip.joints[1])};
    if (share <= 0) return;
    if (own.IsMirrored()) joints = {OtherSide(joints[1]), OtherSide(joints[0])};
    const RobotSkeleton& build = own.Look().skeleton;
    const engine::Transform& at = own.transform();
    RobotSkeleton::Turned turned = build.Solve(pose);
    glm::vec3 missing(0);
    const float hands = std::max(float(2 - std::ranges::count(joints, S::None)), 1.0f);
    for (bool right : {false, true}) {
        if (joints[right] == S::None) continue;
        Pose::Slot slot = right ? Pose::RightHand : Pose::LeftHand;
        glm::vec3 held = other.Joint(joints[right])->transform.Position();
        if (joints[right] == S::Head) held.y += other.Look().height * 0.06f;
        float beside = joints[0] == joints[1] ? 0.07f : 0;
        glm::vec3 goal = at.ToLocal(held) + glm::vec3(right ? beside : -beside, 0, -0.03f) * other.Look().height;
        glm::vec3 wanted = pose.Get(slot) + (goal - turned.hands[right]) / build.armLength * share;
        float far = glm::length(wanted);
        if (far > 0.97f) missing += wanted * ((far - 0.97f) / far) * build.armLength / hands;
        pose.Set(slot, wanted);
    }
    missing.y = std::clamp(missing.y, -0.4f, 0.0f);
    float bends = glm::clamp(missing.z, 0.0f, 0.4f);
    pose.Set(Pose::Hips, pose.Get(Pose::Hips) + glm::vec3(0, missing.y, bends) / build.legLength);
    if (grip.isReaching) return;
    Move(pose, {0, 0, std::max(missing.z - bends, 0.0f)}, build);
}

void FistAim::HoldBack(Pose& pose, float left, const RobotBody& own, const AnimationController& opponent) {
    constexpr float Speed = 5.5f, Farthest = 0.15f, OfHips = 0.35f;
    float before = std::min(0.04f + Speed * left, Farthest) * (1 - glm::smoothstep(0.08f, 0.16f, left));
    const RobotSkeleton& build = own.Look().skeleton;
    const engine::Transform& at = own.transform();
    RobotSkeleton::Turned turned = build.Solve(pose);
    std::array<float, 2> beyond{};
    for (bool right : {false, true}) {
        float ahead = AheadOfHand(own, right ? S::RHand : S::LHand, at.Forward());
        beyond[right] = TooNear(at.ToWorld(turned.hands[right]), ahead, at.Forward(), *opponent.Get<RobotBody>(),
                                opponent.IsInBlock() || opponent.IsInBlockReaction(), before);
    }
    float ofHips = std::min(std::max(beyond[0], beyond[1]), OfHips);
    pose.Set(Pose::Hips, pose.Get(Pose::Hips) - glm::vec3(0, 0, ofHips / build.legLength));
    for (bool right : {false, true}) {
        Pose::Slot slot = right ? Pose::RightHand : Pose::LeftHand;
        float rest = beyond[right] - ofHips;
        if (rest > 0) pose.Set(slot, AtMost(pose.Get(slot), 1) - glm::vec3(0, 0, rest / build.armLength));
    }
}

void FistAim::Lie(Pose& pose, float share, const RobotBody& own, const RobotBody& other) {
    const RobotSkeleton& build = own.Look().skeleton;
    glm::vec3 hands(0);
    for (int hand : {S::LHand, S::RHand}) hands += other.Joint(hand)->transform.Position() * 0.5f;
    glm::vec3 along = glm::angleAxis(glm::radians(pose.Get(Pose::HipTurn).x), glm::vec3(1, 0, 0)) * glm::vec3(0, 1, 0);
    glm::vec3 back = own.transform().ToLocal(hands) + glm::vec3(0, own.Look().Depth(S::Spine1) + 0.1f, 0);
    glm::vec3 wanted = (back - along * own.Look().height * 0.06f - build.rest[S::Pelvis]) / build.legLength;
    glm::vec3 move = (wanted - pose.Get(Pose::Hips)) * share;
    for (Pose::Slot slot : {Pose::Hips, Pose::LeftFoot, Pose::RightFoot}) pose.Set(slot, pose.Get(slot) + move);
}

void FistAim::ShowTrophy(Pose& pose, const RobotBody& own) {
    bool isLeft = own.IsMirrored();
    if (!own.Joint(isLeft ? S::LHand : S::RHand)->FindChild("Trophy")) return;
    pose.Set(isLeft ? Pose::LeftHand : Pose::RightHand, {isLeft ? -0.24f : 0.24f, 0.93f, 0.12f});
}

float FistAim::LandsAt(const AnimationController& fighter) {
    return fighter.IsInSpecialMoveFail() ? SpecialMoves::FailedLandsAt : fighter.HitFrameTime();
}

float FistAim::Lands(const AnimationController& fighter, float seconds) {
    float since = seconds - LandsAt(fighter);
    return glm::smoothstep(-0.1f, 0.0f, since) * (1 - glm::smoothstep(0.04f, 0.16f, since));
}

void FistAim::Apply(Pose& pose, const Pose& struck, const RobotBody& own, AnimationController& fighter, float seconds) {
    AnimationController* opponent = fighter.Opponent().Get();
    auto* other = opponent ? opponent->Get<RobotBody>() : nullptr;
    bool isSpecial = fighter.IsInSpecialMoveSuccess();
    bool isBlow = fighter.IsInOffense() || isSpecial || fighter.IsInSpecialMoveFail();
    if (!other || !isBlow || fighter.IsInRipOffAction()) return;
    const RobotLook& look = own.Look();
    const engine::Transform& at = fighter.transform();
    glm::vec3 way = at.Forward();

    float since = seconds - LandsAt(fighter), share = Lands(fighter, seconds);
    int bone = isSpecial ? int(S::Spine2) : WithinReach(TargetOf(fighter.GetState()), look, other->Look());
    glm::vec3 target = Surface(*other, bone, way, 0.4f * look.Depth(S::RHand));
    // After the hit, the opponent moves back, but the fist goes to the point where the opponent stood.
    if (!std::exchange(hasMet_, since >= 0)) met_ = target, isInReach_ = isSpecial || IsInReach(fighter, since >= 0);
    else if (fighter.blows.IsStoppedByBlow()) met_ = target;
    if (!isSpecial && since >= 0) target = met_;

    float begun = glm::smoothstep(0.0f, 0.1f, seconds);
    RobotSkeleton::Turned turned = look.skeleton.Solve(pose), reached = look.skeleton.Solve(struck);
    bool isRight = Stretch(struck, Pose::RightHand) > Stretch(struck, Pose::LeftHand);
    bool isBoth = fighter.GetState() == CharacterState::DoubleUppercut || isSpecial;
    bool isSure = !isSpecial;
    float most = isSure ? AttackReach : SpecialReach;
    if (!isInReach_ && !opponent->IsInDodge()) {
        float ahead = AheadOfHand(own, isRight ? S::RHand : S::LHand, way);
        float beyond = TooNear(at.ToWorld(reached.hands[isRight]), ahead, way, *other, opponent->IsInBlock());
        KeepBack(pose, beyond, since, look.skeleton);
        turned = look.skeleton.Solve(pose);
    }
    for (bool right : {false, true}) {
        Pose::Slot slot = right ? Pose::RightHand : Pose::LeftHand;
        glm::vec3 hand = at.ToWorld(turned.hands[right]);
        glm::vec3 move(0);
        float missing = 0, fist = FistOf(own, right ? S::RHand : S::LHand);
        if (isSpecial)  // moves only arms that strike, not those that keep the balance
            share = glm::smoothstep(0.6f, 0.9f, Stretch(pose, slot)) * glm::smoothstep(0.3f, 0.6f, pose.Get(slot).z);
        if (!isInReach_) {
            float ahead = AheadOfHand(own, right ? S::RHand : S::LHand, way);
            move = -way * std::min(TooNear(hand, ahead, way, *other, opponent->IsInBlock()), AttackReach) * begun;
        } else if (right == isRight || isBoth) {
            glm::vec3 goal = target - way * (fist - (bone == S::Head && !isBoth ? SinksIntoHead : SinksIn));
            if (isBoth) goal += at.Right() * (right ? 0.07f : -0.07f) * look.height * 0.6f;
            move = goal - hand;
            if (isSpecial) move.y *= 0.3f, move.z = 0;
            // How far the fist would be from its goal at the moment of the hit.
            glm::vec3 beside = goal - at.ToWorld(reached.hands[right]);
            float near = isSure ? 1
                                : 1 - glm::smoothstep(1.8f * SpecialReach, 2.2f * SpecialReach,
                                                      glm::length(isSpecial ? move : beside));
            if (share > 0.5f)  // the effect of the hit is at the fist, even if the fist doesn't get all the way
                contact_ = isSpecial ? target : target + AtMost(beside, most) * near - beside;
            share *= near;
            move = AtMost(move, most) * share;
            // After the hit the fist is drawn back, even if a long arm wasn't fully stretched yet.
            if (!isSpecial && since >= 0) move -= way * std::max(glm::dot(hand + move - goal, way), 0.0f);
            glm::vec3 there = glm::inverse(at.Rotation()) * AtMost(beside, most);
            missing = glm::length(struck.Get(slot) + there / look.skeleton.armLength) - 0.98f;
        }
        if (right != isRight && isInReach_)
            move -= way * std::min(DepthInTrunk(hand + move, fist, way, *other), 0.4f) * begun;
        if (move == glm::vec3(0)) continue;
        glm::vec3 local = glm::inverse(at.Rotation()) * move;
        glm::vec3 wanted = pose.Get(slot) + local / look.skeleton.armLength;
        if (isSpecial) missing = glm::length(wanted) - 0.98f;
        missing = std::min(missing * look.skeleton.armLength, isSpecial ? HipReach : most) * share;
        PutHand(pose, slot, wanted, missing, isBoth ? 0.5f : 1, look.skeleton);
    }
}

void FistAim::StretchOut(Pose& pose, const RobotBody& own, const RobotBody& other, float behind) {
    const RobotSkeleton& build = own.Look().skeleton;
    const engine::Transform& at = own.transform();
    bool isRight = own.IsMirrored();
    Pose::Slot slot = isRight ? Pose::RightHand : Pose::LeftHand;
    float fist = 0.85f * HandLength(own, isRight ? S::RHand : S::LHand);
    contact_ = HeadSurface(other, at.Forward(), at.Right() * (isRight ? behind : -behind));
    constexpr float steepest = 0.45f;
    float jump = 0.35f * own.Look().height;  // metres by which a small robot may jump
    for (int i = 0; i < 4; ++i) {
        RobotSkeleton::Turned turned = build.Solve(pose);
        glm::vec3 off = at.ToLocal(contact_) - turned.hands[isRight] - glm::vec3(0, 0, fist);
        glm::vec3 arm = pose.Get(slot) + glm::vec3(off.x, off.y, 0) / build.armLength;
        if (float low = -0.6f - arm.y; low > 0)
            pose.Set(Pose::Hips, pose.Get(Pose::Hips) - glm::vec3(0, std::min(low, 0.12f), 0));
        glm::vec3 move(0, glm::clamp((arm.y - steepest) * build.armLength, 0.0f, jump), off.z);
        arm = {arm.x, glm::clamp(arm.y, -0.7f, steepest), std::max(arm.z, 0.5f)};
        pose.Set(slot, glm::normalize(arm) * 0.97f);
        jump -= move.y;
        Move(pose, move, build);
    }
}

void TrunkRoom::Apply(Pose& pose, const RobotBody& own, const RobotBody& other) {
    constexpr int trunk[] = {S::Pelvis, S::Spine1, S::Spine2, S::Head};
    const RobotLook &mine = own.Look(), &his = other.Look();
    float deep = -0.2f, tall = mine.height + his.height;
    glm::vec3 ahead = own.transform().Forward();
    bool isBehind =
        glm::dot(other.Joint(S::Pelvis)->transform.Position() - own.Joint(S::Pelvis)->transform.Position(), ahead) < 0;
    for (int one : trunk)
        for (int two : trunk) {
            glm::vec3 way = other.Joint(two)->transform.Position() - own.Joint(one)->transform.Position();
            if (!isBehind && std::abs(way.y) < 0.09f * tall)
                deep = std::max(deep, mine.Depth(one) + his.Depth(two) + 0.17f * tall - glm::dot(way, ahead));
        }
    back_ = glm::clamp(back_ + deep * 0.5f * (1 - std::exp(-Time::Delta() * 12)), 0.0f, 0.9f);
    Keep(pose, own);
}
void TrunkRoom::Keep(Pose& pose, const RobotBody& own) const { Move(pose, {0, 0, -back_}, own.Look().skeleton); }

namespace {

// In leg lengths, except for `StepSeconds`.
constexpr float StepSeconds = 0.14f, Farthest = 0.2f, TooFar = 1.2f, InFront = 0.2f;

bool IsUpright(const Pose& pose) {
    glm::vec3 hips = pose.Get(Pose::Hips);
    return std::abs(pose.Get(Pose::HipTurn).x) < 40 && hips.y > -0.5f && hips.y < 0.06f;
}

}  // namespace

void FootPlant::Apply(Pose& pose, const engine::Transform& robot, float legLength, float firm) {
    float whole = glm::radians(pose.Get(Pose::Extra).z);
    glm::quat turn = glm::angleAxis(whole, glm::vec3(0, 1, 0));
    bool isUpright = IsUpright(pose) && std::abs(std::remainder(pose.Get(Pose::Extra).z, 360.0f)) < 3;
    for (int side : {0, 1}) {
        Foot &foot = feet_[side], &other = feet_[1 - side];
        Pose::Slot slot = side ? Pose::RightFoot : Pose::LeftFoot;
        glm::vec3 wanted = pose.Get(slot);
        glm::vec3 there = robot.ToWorld(turn * glm::vec3(wanted.x, 0, wanted.z) * legLength);
        glm::vec3 off = foot.place - there;
        float far = glm::length(off) / legLength;
        if (far > TooFar) off = {0, 0, 0}, foot.step = 1;
        bool isOnFloor = isUpright && wanted.y < 0.015f;
        bool mayStep = other.step >= 0.5f || far > 2 * Farthest;
        if (isOnFloor && foot.step >= 1 && far > Farthest && mayStep) foot.step = 0;
        if (!isOnFloor || !foot.stands || foot.step < 1) off *= std::exp(-Time::Delta() * 26);
        if (foot.step < 1) {
            foot.step = std::min(foot.step + Time::Delta() / StepSeconds, 1.0f);
            wanted.y += std::sqrt(std::max(std::sin(foot.step * glm::pi<float>()), 0.0f)) * 0.07f * (1 - firm);
        }
        foot.place = there + off, foot.stands = isOnFloor;
        glm::vec3 shift = glm::inverse(turn) * (glm::inverse(robot.Rotation()) * off) / legLength;
        pose.Set(slot, {wanted.x + shift.x, wanted.y, wanted.z + shift.z});
    }
    Pose::Slot foot = FootAhead(pose), toes = foot == Pose::RightFoot ? Pose::RightToes : Pose::LeftToes;
    float behind = std::max(pose.Get(Pose::Hips).z + InFront - pose.Get(foot).z, 0.0f);
    pose.Set(foot, pose.Get(foot) + glm::vec3(0, 0, behind * firm));
    pose.Set(toes, pose.Get(toes) * glm::vec3(1 - firm, 1, 1));
}
