#include "fight/fighter/ClipPlayer.h"

#include <algorithm>

#include "engine/resources/RecordAsset.h"

namespace {

engine::Result<std::shared_ptr<const void>> ReadClip(const std::string& file) {
    std::string text = TRY(engine::Files::Read(file));
    auto clip = std::make_shared<AnimationClip>();
    if (auto read = ReadJson(text, *clip); !read) return engine::Failure{read.Error()};
    clip->Name = file.substr(file.rfind('/') + 1);
    clip->Name.resize(clip->Name.rfind('.'));
    return std::shared_ptr<const void>(std::move(clip));
}
const bool clipsRegistered = Resources::Register(typeid(AnimationClip), {{".json"}, ReadClip});

float At(const std::vector<ClipKey>& keys, float time, float ClipKey::*value) {
    ClipKey from;  // all numbers are 0, because a clip begins where the robot stands
    for (const ClipKey& to : keys) {
        if (time < to.Time) return from.*value + (to.*value - from.*value) * (time - from.Time) / (to.Time - from.Time);
        from = to;
    }
    return from.*value;
}

}  // namespace

float AnimationClip::Forward(float time) const { return At(Keys, time, &ClipKey::Forward); }
float AnimationClip::Up(float time) const { return At(Keys, time, &ClipKey::Up); }

void ClipPlayer::Register(Ptr<const AnimationClip> clip, const std::string& name, float speed, WrapMode wrap,
                          float length, bool applyRootMotion) {
    auto& record = clips_[name];
    if (!record) record = std::make_unique<ClipRecord>();  // an existing record stays, because it may be playing
    record->clip = std::move(clip);
    record->clipName = name;
    record->speed = record->baseSpeed = speed;
    record->wrapMode = wrap;
    record->length = length;
    record->applyRootMotion = applyRootMotion;
}

ClipRecord* ClipPlayer::Find(const std::string& name) const {
    auto found = clips_.find(name);
    return found == clips_.end() ? nullptr : found->second.get();
}

void ClipPlayer::AddEvent(const std::string& name, float time, std::function<void()> call) {
    ClipRecord* clip = Find(name);
    if (!clip) return;
    auto behind = std::ranges::upper_bound(clip->events, time, {}, &ClipEvent::time);
    clip->events.insert(behind, {time, std::move(call)});
}

bool ClipPlayer::Play(const std::string& name, float fadeSeconds, float start, bool isMirrored) {
    ClipRecord* next = Find(name);
    if (!next) return false;
    current_ = next;
    current_->secondsPlayed = start * next->length;
    ++current_->timesPlayed;
    fadeSeconds_ = fadeSeconds, ++starts_;
    mirrored_ = isMirrored;
    playing_ = isFresh_ = true;
    return true;
}

ClipPlayer::Motion ClipPlayer::Advance(float seconds) {
    seconds *= speed_;
    if (!playing_ || !current_ || seconds <= 0) return {};
    ClipRecord& clip = *current_;
    float from = clip.secondsPlayed, to = from + seconds * clip.speed;
    bool isFirst = std::exchange(isFresh_, false), isOver = to >= clip.length;
    bool isLoop = clip.wrapMode == WrapMode::Loop && clip.length > 0;
    Motion moved = Way(clip, from, std::min(to, clip.length));

    clip.secondsPlayed = std::min(to, clip.length);
    if (isOver && !isLoop) playing_ = false;
    if (isOver && isLoop) {
        float rest = std::fmod(to - clip.length, clip.length);
        Motion next = Way(clip, 0, rest);
        moved.forward += next.forward, moved.up += next.up;
        clip.secondsPlayed = rest;
        ++clip.timesPlayed;
    }
    if (!clip.events.empty()) {
        CallEvents(clip, from, to, isFirst);
        if (isOver && isLoop) CallEvents(clip, 0, to - clip.length, true);
    }
    return moved;
}

ClipPlayer::Motion ClipPlayer::Way(const ClipRecord& clip, float from, float to) {
    if (!clip.clip || !clip.applyRootMotion) return {};
    return {clip.clip->Forward(to) - clip.clip->Forward(from), clip.clip->Up(to) - clip.clip->Up(from)};
}

// An event may start another clip or add events, so nothing from the list is kept after a call.
void ClipPlayer::CallEvents(ClipRecord& clip, float from, float to, bool withFirst) {
    for (std::size_t i = 0; i < clip.events.size(); ++i) {
        float time = clip.events[i].time;
        if (time > to) return;
        if (time < from || (time == from && !withFirst)) continue;
        auto call = clip.events[i].call;
        call();
    }
}

void ClipPlayer::SetDefault(const std::string& name, bool isMirrored) {
    const ClipRecord* clip = Find(name);
    if (!clip) return;
    Register(clip->clip, "default", 1, WrapMode::Loop, clip->length, clip->applyRootMotion);
    if (!current_) Play("default", 0, 0, isMirrored);
}
