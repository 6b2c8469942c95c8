#include "fight/body/RobotManner.h"

#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

namespace {

using P = Pose;

void Add(Pose& pose, Pose::Slot slot, glm::vec3 by) { pose.Set(slot, pose.Get(slot) + by); }
// `by` is for the right side. For toes it is a turn, otherwise a distance, and these two are mirrored differently.
void AddBoth(Pose& pose, Pose::Slot left, glm::vec3 by) {
    const glm::vec3 mirrored = left == Pose::LeftToes ? glm::vec3(1, -1, -1) : glm::vec3(-1, 1, 1);
    Add(pose, left, by * mirrored), Add(pose, Pose::Slot(left + 1), by);
}

void Bend(Pose& pose, Pose::Slot slot, float degrees) {
    float turn = glm::radians(pose.Get(slot).y);
    Add(pose, slot, {degrees * std::cos(turn), 0, degrees * std::sin(turn)});
}
void Twist(Pose& pose, Pose::Slot slot, float degrees, float most) {
    float now = pose.Get(slot).y, wanted = glm::clamp(now + degrees, -most, most);
    Add(pose, slot, {0, std::abs(now) > most ? 0 : wanted - now, 0});
}

// Rises from 0 to 1 between `from` and `top`, and falls back to 0 between `till` and `end`.
float Hill(float t, float from, float top, float till, float end) {
    return glm::smoothstep(from, std::max(top, from + 0.01f), t) *
           (1 - glm::smoothstep(till, std::max(end, till + 0.01f), t));
}

// The next key at which an attack hits, or null. Such keys have the ease `Heavy`.
const PoseTrack::Key* NextStrike(const PoseTrack& track, float time) {
    for (auto& key : track.keys)
        if (key.ease == PoseTrack::Key::Heavy && key.time > time) return &key;
    return nullptr;
}
const PoseTrack::Key* LastStrike(const PoseTrack& track, float time) {
    const PoseTrack::Key* last = nullptr;
    for (auto& key : track.keys)
        if (key.ease == PoseTrack::Key::Heavy && key.time <= time) last = &key;
    return last;
}

// Which hand is further from its shoulder: 1 for the right one, -1 for the left one, 0 for neither.
float SideOf(const Pose& pose) {
    float left = glm::length(pose.Get(P::LeftHand)), right = glm::length(pose.Get(P::RightHand));
    return std::abs(left - right) < 0.1f ? 0.0f : right > left ? 1.0f : -1.0f;
}

}  // namespace

float* RobotManner::Find(std::string_view word) {
    std::pair<std::string_view, float*> words[] = {
        {"low", &low},   {"wide", &wide},     {"lean", &lean}, {"side", &side},     {"hands", &hands},
        {"open", &open}, {"bounce", &bounce}, {"sway", &sway}, {"weight", &weight}, {"loose", &loose}};
    for (auto& [name, number] : words)
        if (name == word) return number;
    return nullptr;
}

Pose RobotManner::Stance() const {
    Pose add;
    float tall = std::max(-low, 0.0f), deep = std::max(low, 0.0f), up = std::max(hands, 0.0f), down = up - hands;
    Add(add, P::Hips, {0, tall * 0.08f - deep * 0.22f - std::max(wide, 0.0f) * 0.03f, -0.06f * lean});
    Add(add, P::HipTurn, {8 * lean + 6 * deep, 26 * side, 0});
    Add(add, P::Chest, {22 * lean + 8 * deep, 30 * side, 0});
    Add(add, P::Head, {lean < 0 ? 8 * lean : 2 * lean, 4 * side, 0});
    AddBoth(add, P::LeftFoot, {0.10f * wide - 0.05f * side, 0, 0});
    Add(add, P::LeftFoot, {0, 0, 0.12f * wide - 0.10f * tall}),
        Add(add, P::RightFoot, {0, 0, -0.12f * wide + 0.14f * tall});
    AddBoth(add, P::LeftToes, {26 * tall, 10 * wide, 0});
    AddBoth(add, P::LeftHand, {0.34f * open + 0.10f * down, 0.20f * up - 0.62f * down, -0.10f * up - 0.26f * down});
    Add(add, P::Limbs, {50 * open + 10 * down, 50 * open + 10 * down, 12 * deep + 8 * wide});
    return add;
}

void RobotManner::Strike(Pose& pose, const PoseTrack& track, float time) const {
    auto move = [&](const PoseTrack::Key& strike, float drawn, float through) {
        float side = SideOf(strike.pose), heavy = std::max(weight, 0.0f);
        P::Slot fist = side < 0 ? P::LeftHand : P::RightHand;
        P::Slot foot = P::LeftFoot;
        Add(pose, P::Hips, {0, -0.10f * drawn - 0.10f * through, -0.14f * drawn + 0.16f * through});
        Twist(pose, P::HipTurn, side * (16 * drawn - 14 * through), 75);
        Twist(pose, P::Chest, side * (30 * drawn - 26 * through), 100);
        Bend(pose, P::HipTurn, -4 * drawn + 8 * through), Bend(pose, P::Chest, -10 * drawn + 20 * through);
        Add(pose, fist, {0, 0.06f * drawn, -0.26f * drawn});
        if (heavy > 0.4f) Add(pose, foot, {0, 0.16f * drawn, 0.05f * drawn});
    };
    if (auto* next = NextStrike(track, time)) {
        auto* before = LastStrike(track, time);
        float begin = std::max(next->time - 0.34f, before ? before->time + 0.1f : 0.0f);
        float most = weight * glm::clamp((next->time - begin) / 0.34f, 0.3f, 1.0f);
        move(*next, most * Hill(time, begin, next->time - 0.12f, next->time - 0.11f, next->time), 0);
    }
    if (auto* last = LastStrike(track, time)) {
        float most = weight * glm::clamp(last->time / 0.34f, 0.3f, 1.0f);
        move(*last, 0, most * Hill(time, last->time, last->time + 0.14f, last->time + 0.22f, last->time + 0.5f));
    }
}

glm::vec2 RobotManner::Striking(const PoseTrack& track, float time) {
    glm::vec2 hands(0);
    float drawn = 0;
    for (auto& strike : track.keys) {
        if (strike.ease != PoseTrack::Key::Heavy) {
            drawn = strike.time;
            continue;
        }
        float full = std::min(drawn, strike.time - 0.05f);
        float out = Hill(time, std::max(full - 0.15f, 0.0f), full, strike.time + 0.1f, strike.time + 0.35f);
        float side = SideOf(strike.pose);
        hands = glm::max(hands, out * glm::vec2(side <= 0, side >= 0));
    }
    return hands;
}

// Returns the moment of the movement that is shown at `time`. After its attack, a heavy robot moves back late, and a
// light one early. If `loose` is below 0, the robot moves in jerks.
float RobotManner::Pace(const PoseTrack& track, float time) const {
    if (track.stride > 0 || track.loops) return time;
    auto* strike = LastStrike(track, time);
    if (strike && !NextStrike(track, time) && time < track.length) {
        float rest = track.length - strike->time, part = (time - strike->time) / rest;
        time += rest * part * (1 - part) * -0.7f * weight;
    }
    if (loose < 0) {
        constexpr float tick = 0.12f;
        float whole = std::floor(time / tick), part = time / tick - whole, away = 1;
        for (auto& key : track.keys)
            if (key.ease == PoseTrack::Key::Heavy)
                away *= glm::smoothstep(0.06f, 0.2f, std::max(time - key.time, key.time - 0.16f - time));
        time = glm::mix(time, (whole + std::min(part * 1.7f, 1.0f)) * tick, -loose * away);
    }
    return time;
}

void RobotManner::Walk(Pose& pose) const {
    glm::vec3 left = pose.Get(P::LeftFoot), right = pose.Get(P::RightFoot);
    float lifted = (left.y + right.y) / 0.09f, onRight = (left.y - right.y) / 0.09f, ahead = (left.z - 0.26f) / 0.24f;
    Add(pose, P::Hips, {0.09f * sway * onRight, 0.07f * bounce * lifted, 0});
    Add(pose, P::Chest, {0, -14 * (sway + 0.4f * loose) * ahead, -9 * sway * onRight});
    float swing = 0.22f * glm::clamp(0.7f * loose - hands, 0.0f, 1.2f);
    Add(pose, P::LeftHand, {0, 0, -swing * ahead}), Add(pose, P::RightHand, {0, 0, swing * ahead});
    float lift = std::max(1 + 0.9f * std::max(bounce, weight), 0.3f);
    Add(pose, P::LeftFoot, {0, left.y * (lift - 1), 0}), Add(pose, P::RightFoot, {0, right.y * (lift - 1), 0});
}

void RobotManner::Reel(Pose& pose) const {
    float more = (0.45f * loose - 0.4f * weight) * glm::smoothstep(-0.55f, -0.15f, pose.Get(P::Hips).y);
    Add(pose, P::Hips, {pose.Get(P::Hips).x * more, 0, std::min(pose.Get(P::Hips).z, 0.0f) * more});
    for (P::Slot slot : {P::Chest, P::Head}) Add(pose, slot, glm::clamp(pose.Get(slot) * more, -30.0f, 30.0f));
}

void RobotManner::Idle(Pose& pose, double beat) const {
    auto wave = [&](double rate, double shift) { return float(std::sin(beat * rate + shift)); };
    float up = std::abs(wave(4.5, 0)), hop = std::max(bounce - 0.6f, 0.0f) * 0.45f * up;
    Add(pose, P::Hips, {0.10f * sway * wave(2.2, 0), 0.14f * bounce * (up - 0.7f) + hop, 0});
    Add(pose, P::Chest, {4 * bounce * (0.6f - up), 5 * sway * wave(2.2, 0.8), -8 * sway * wave(2.2, 0)});
    AddBoth(pose, P::LeftHand, {0, 0.07f * bounce * std::abs(wave(4.5, -0.5)), 0});
    float step = std::max(sway - 0.6f, 0.0f) * 0.3f;
    if (float free = wave(2.2, 0); step > 0) {
        P::Slot foot = free > 0 ? P::LeftFoot : P::RightFoot;
        float lift = std::max(std::abs(free) - 0.3f, 0.0f) * step;
        Add(pose, foot, {0, lift, 0}), Add(pose, P::Slot(foot + 2), {lift * 260, 0, 0});
    }
    if (hop > 0.015f) AddBoth(pose, P::LeftFoot, {0, hop, 0}), AddBoth(pose, P::LeftToes, {hop * 240, 0, 0});
    float hang = std::max(loose, 0.0f);
    Add(pose, P::LeftHand, {0.05f * hang * wave(2.2, -1.2), 0, 0.05f * hang * wave(2.9, -0.8)});
    Add(pose, P::RightHand, {0.05f * hang * wave(2.2, -1.5), 0, 0.05f * hang * wave(2.9, -1.4)});
    Add(pose, P::Head, {5 * hang * wave(2.2, -1), 0, 7 * hang * wave(2.2, -0.9)});
}
