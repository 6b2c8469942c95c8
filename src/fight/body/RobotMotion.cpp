#include "fight/body/RobotMotion.h"

#include <cmath>
#include <glm/common.hpp>

#include "fight/body/RobotLook.h"

namespace {

void Take(Pose& into, const Pose& from, std::initializer_list<Pose::Slot> slots) {
    for (Pose::Slot slot : slots) into.Set(slot, from.Get(slot));
}

}  // namespace

Pose RobotMotion::At(std::string_view clip, float seconds, float length, const RobotLook& look, bool mirrored) {
    const PoseTrack& track = *PoseBook::Get().Find(clip);
    float time = length > 0 ? seconds * track.length / length : seconds;
    // Force begins at the hips and runs through the chest to the hands: each moves a little before the next.
    Pose pose = track.At(time), hips = track.At(time + 0.035f), chest = track.At(time + 0.018f);
    Take(pose, hips, {Pose::Hips, Pose::HipTurn});
    Take(pose, chest, {Pose::Chest});
    pose.Add(look.temper, pose.Get(Pose::Extra).x);
    return mirrored ? pose.Mirrored() : pose;
}

void RobotMotion::Breathe(Pose& pose, double time, const RobotLook& look) {
    float own = glm::clamp(pose.Get(Pose::Extra).x, 0.0f, 1.0f) * look.breath;
    auto wave = [&](double rate, double shift) { return float(std::sin(time * rate * look.tempo + shift)) * own; };
    auto add = [&](Pose::Slot slot, glm::vec3 by) { pose.Set(slot, pose.Get(slot) + by); };
    add(Pose::Hips, {wave(1.5, 0) * 0.012f, wave(3.0, 0.6) * 0.012f, wave(1.1, 2) * 0.010f});
    add(Pose::Chest, {wave(3.0, 0) * 1.6f, wave(1.5, 1) * 2.0f, 0});
    add(Pose::LeftHand, {0, wave(3.0, -0.7) * 0.02f, wave(1.5, 0.4) * 0.015f});
    add(Pose::RightHand, {0, wave(3.0, -1.1) * 0.02f, wave(1.5, 0.9) * 0.015f});
    add(Pose::Head, {wave(1.3, 1.5) * 1.2f, wave(0.7, 0.3) * 2.5f, 0});
}
