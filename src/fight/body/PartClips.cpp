#include "fight/body/PartClips.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/scene/Time.h"

const PartClips::Clip* PartClips::Find(std::string_view name) const {
    for (const Clip& clip : clips)
        if (clip.name == name) return &clip;
    return nullptr;
}

bool PartClips::Play(std::string_view name) {
    const Clip* clip = Find(name);
    if (clip) playing_ = clip, time_ = 0;
    return clip;
}

void PartClips::Sample(std::string_view name, float seconds) {
    const Clip* clip = Find(name);
    if (!clip || clip->keys.empty()) return;
    std::size_t next = 0;
    while (next < clip->keys.size() && clip->keys[next].time <= seconds) ++next;
    const Key& from = clip->keys[next ? next - 1 : 0];
    const Key& to = clip->keys[std::min(next, clip->keys.size() - 1)];
    float part = to.time > from.time ? (seconds - from.time) / (to.time - from.time) : 0;
    transform().SetLocalPosition(glm::mix(from.at, to.at, part) * glm::vec3(1, height, 1));
    transform().SetLocalAngles(glm::mix(from.turn, to.turn, part));
    float fallen = std::clamp(2 * seconds / clip->length, 0.0f, 1.0f);
    transform().SetLocalRotation(transform().LocalRotation() * glm::slerp(glm::quat(1, 0, 0, 0), lying, fallen));
}

void PartClips::Update() {
    if (!playing_) return;
    time_ += Time::Delta();
    Sample(playing_->name, std::min(time_, playing_->length));
    if (time_ >= playing_->length) playing_ = nullptr;
}
