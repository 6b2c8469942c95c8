#include "fight/body/RobotMotion.h"

#include <cmath>
#include <glm/common.hpp>

#include "fight/body/RobotLook.h"

namespace {

void Take(Pose& into, const Pose& from, std::initializer_list<Pose::Slot> slots) {
    for (Pose::Slot slot : slots) into.Set(slot, from.Get(slot));
}

void AddTurned(Pose& pose, const Pose& own, Pose::Slot slot, float share) {
    glm::vec3 now = pose.Get(slot), add = own.Get(slot) * share;
    float turn = glm::radians(now.y);
    float room = 1 - glm::smoothstep(40.0f, 90.0f, std::abs(now.y));
    pose.Set(slot, now + glm::vec3(add.x * std::cos(turn), add.y * room, add.z + add.x * std::sin(turn)));
}

// Adds the robot's own stance to a pose. It doesn't move a hand that strikes or guards, and turns the trunk less during
// an attack.
void AddOwn(Pose& pose, const RobotLook& look, bool isHit, glm::vec2 blow) {
    float share = pose.Get(Pose::Extra).x, inGuard = glm::clamp((share - 0.4f) / 0.6f, 0.0f, 1.0f);
    if (isHit) inGuard = std::min(share * 1.5f, 1.0f), look.manner.Reel(pose);
    pose.Add(look.temper, share);
    Pose own = pose;
    own.Add(look.stance, inGuard);
    for (Pose::Slot hand : {Pose::LeftHand, Pose::RightHand}) {
        glm::vec3 at = pose.Get(hand) - look.temper.Get(hand) * share;
        float reaches = glm::smoothstep(0.5f, 0.9f, at.z), isUp = glm::smoothstep(0.08f, 0.3f, at.y);
        float strikes = hand == Pose::LeftHand ? blow.x : blow.y;
        own.Set(hand, glm::mix(own.Get(hand), pose.Get(hand), std::max({reaches, isUp, strikes})));
    }
    own.Set(Pose::HipTurn, pose.Get(Pose::HipTurn)), own.Set(Pose::Chest, pose.Get(Pose::Chest));
    float trunk = inGuard * (1 - 0.8f * std::max(blow.x, blow.y));
    for (Pose::Slot slot : {Pose::HipTurn, Pose::Chest}) AddTurned(own, look.stance, slot, trunk);
    pose = own;
}

void KeepHandsUp(Pose& pose, const RobotLook& look) {
    RobotSkeleton::Turned turned = look.skeleton.Solve(pose);
    for (bool right : {false, true}) {
        Pose::Slot slot = right ? Pose::RightHand : Pose::LeftHand;
        float below = look.height * 0.05f - turned.hands[right].y;
        if (below > 0) pose.Set(slot, pose.Get(slot) + glm::vec3(0, below / look.skeleton.armLength, 0));
    }
}

struct Shown {
    float middle, share, least, most;  // in degrees; `share`: how much of the pose's own turn stays
};

void TurnOut(Pose& pose, Pose::Slot slot, const Shown& to, float much) {
    glm::vec3 now = pose.Get(slot);
    float before = glm::radians(now.y), c = std::cos(before), s = std::sin(before);
    float forwards = now.x * c + now.z * s, away = now.z * c - now.x * s;
    forwards -= std::max(forwards - to.most, 0.0f) * 0.6f, away -= std::max(away - 6, 0.0f) * 0.8f;
    float turn = std::max(to.middle + now.y * to.share, to.least);
    c = std::cos(glm::radians(turn)), s = std::sin(glm::radians(turn));
    pose.Set(slot, glm::mix(now, {forwards * c - away * s, turn, forwards * s + away * c}, much));
}

}  // namespace

Pose RobotMotion::At(std::string_view clip, float seconds, float length, const RobotLook& look, bool mirrored) {
    const PoseTrack& track = *PoseBook::Get().Find(clip, look.kind);
    const RobotManner& manner = look.manner;
    bool isBlow = clip.ends_with("_action");
    float time = length > 0 ? seconds * track.length / length : seconds;
    if (isBlow) time = manner.Pace(track, time);
    // The hips move a little before the chest, and the chest before the hands, as if the force ran through the body.
    float lead = 0.018f * std::max(1 + 1.5f * manner.loose, 0.7f);
    Pose pose = track.At(time), hips = track.At(time + 2 * lead), chest = track.At(time + lead);
    Take(pose, hips, {Pose::Hips, Pose::HipTurn});
    Take(pose, chest, {Pose::Chest});
    if (manner.loose > 0) Take(pose, track.At(time - 0.06f * manner.loose), {Pose::Head});
    if (isBlow) manner.Strike(pose, track, time);
    if (track.stride > 0) manner.Walk(pose);
    AddOwn(pose, look, clip.ends_with("_reaction"), isBlow ? manner.Striking(track, time) : glm::vec2(0));
    KeepHandsUp(pose, look);
    return mirrored ? pose.Mirrored() : pose;
}

void RobotMotion::FaceOut(Pose& pose) {
    float stands = 1 - glm::smoothstep(30.0f, 60.0f, std::abs(pose.Get(Pose::HipTurn).x));
    float looks = 1 - glm::smoothstep(55.0f, 75.0f, std::abs(pose.Get(Pose::Head).x));
    TurnOut(pose, Pose::HipTurn, {20, 0.6f, 2, 8}, stands);
    TurnOut(pose, Pose::Chest, {36, 0.5f, 28, 14}, stands);
    TurnOut(pose, Pose::Head, {40, 0.45f, 25, 4}, std::max(looks, stands));
    glm::vec3 hand = pose.Get(Pose::RightHand);
    float strikes = glm::smoothstep(0.6f, 0.75f, glm::length(hand));
    float isUp = glm::smoothstep(-0.45f, 0.0f, hand.y) * (1 - glm::smoothstep(0.25f, 0.36f, hand.y));
    pose.Set(Pose::RightHand, hand + glm::vec3(0.10f, -0.34f, 0.04f) * (isUp * (1 - strikes) * stands));
}

void RobotMotion::Breathe(Pose& pose, double time, const RobotLook& look, float atRest) {
    float own = glm::clamp(pose.Get(Pose::Extra).x, 0.0f, 1.0f) * look.breath;
    auto wave = [&](double rate, double shift) { return float(std::sin(time * rate * look.tempo + shift)) * own; };
    auto add = [&](Pose::Slot slot, glm::vec3 by) { pose.Set(slot, pose.Get(slot) + by); };
    add(Pose::Hips, {wave(1.5, 0) * 0.012f, wave(3.0, 0.6) * 0.012f, wave(1.1, 2) * 0.010f});
    add(Pose::Chest, {wave(3.0, 0) * 1.6f, wave(1.5, 1) * 2.0f, 0});
    add(Pose::LeftHand, {0, wave(3.0, -0.7) * 0.02f, wave(1.5, 0.4) * 0.015f});
    add(Pose::RightHand, {0, wave(3.0, -1.1) * 0.02f, wave(1.5, 0.9) * 0.015f});
    add(Pose::Head, {wave(1.3, 1.5) * 1.2f, wave(0.7, 0.3) * 2.5f, 0});
    if (float atEase = atRest * glm::clamp((pose.Get(Pose::Extra).x - 0.4f) / 0.6f, 0.0f, 1.0f); atEase > 0) {
        Pose moved = pose;
        look.manner.Idle(moved, time * look.tempo);
        pose = Pose::Mix(pose, moved, atEase);
    }
}
