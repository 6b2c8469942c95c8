#include "fight/audio/AudioGroup.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"
#include "ui/events/FightSoundEvents.h"

RECORD_ASSET(AudioManagerGroup)

Ptr<const AudioClip> AudioGroupClip::Load() const {
    return clip_ || path_.empty() ? clip_ : Resources::Load<AudioClip>(path_);
}
void AudioGroupClip::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    reader.ReadValue(node, path_);
}
void AudioGroupClip::WriteTo(engine::JsonWriter& writer) const { writer.Text(path_); }

float AudioGroup::GetPitch() const { return Random::Show.Range(pitch.x, pitch.y); }
Ptr<const AudioClip> AudioGroup::GetClip() const {
    return clips.size() < 2 ? GetClipAtIndex(0) : Random::Show.Pick(clips).Load();
}
Ptr<const AudioClip> AudioGroup::GetClipAtIndex(int index) const {
    if (clips.empty()) return nullptr;
    return clips[std::size_t(std::clamp(index, 0, int(clips.size()) - 1))].Load();
}

AudioSourceGroup::AudioSourceGroup(eAudioSource source) : Source(NameOf(source)) {}
