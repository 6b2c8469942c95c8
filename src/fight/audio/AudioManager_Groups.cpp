#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/resources/Resources.h"
#include "fight/audio/AudioManager.h"

namespace {
const std::string folder = "14_AudioAssets/";

// Effects must start at once, so their clips are prepared beforehand. Speech and music may start a moment later.
void Prepare(eAudioSource role, const AudioGroup& group) {
    if (!Audio::IsOpen() || role == eAudioSource::MUSIC || role == eAudioSource::VOICE_COMM1 ||
        role == eAudioSource::VOICE_COMM2)
        return;
    for (const AudioGroupClip& clip : group.clips) Audio::Prepare(clip.Load());
}
}  // namespace

void AudioManager::InitAudioGroups() {
    LoadAudioGroups("Audio_UI");
    _loaded = true;
}

void AudioManager::LoadAudioGroups(const std::string& path) {
    auto asset =
        Resources::Has<AudioManagerGroup>(folder + path) ? Resources::Load<AudioManagerGroup>(folder + path) : nullptr;
    if (!asset) return Log::Error("Audio", "Invalid audio: {}", path);
    for (const AudioSourceGroup& source : asset->Sources) {
        eAudioSource role = ParseEnum(source.Source, eAudioSource::MAX);
        if (role == eAudioSource::MAX) continue;
        for (const AudioGroup& group : source.Groups)
            if (audioGroups[role].try_emplace(group.groupID, group).second) Prepare(role, group);
    }
}

void AudioManager::UnloadAudioGroup(eAudioSource source) { audioGroups.erase(source); }
void AudioManager::UnloadAudioGroups() {
    std::erase_if(audioGroups, [](auto& entry) {
        eAudioSource role = entry.first;
        return role != eAudioSource::MUSIC && role != eAudioSource::UI && role != eAudioSource::UI_STATE;
    });
    ClearAudioPool();
}

bool AudioManager::HasGroup(eAudioSource source, const std::string& key) const {
    auto groups = audioGroups.find(source);
    return groups != audioGroups.end() && groups->second.contains(key);
}
AudioGroup AudioManager::GroupOf(eAudioSource source, const std::string& key) const {
    if (HasGroup(source, key)) return audioGroups.at(source).at(key);
    if (!key.empty() && missing.insert(key).second) Log::Warn("Audio", "{} has no sound \"{}\"", NameOf(source), key);
    return AudioGroup::Default();
}

AudioSourceGroup AudioManager::GetSourceGroup(const std::string& key) const {
    AudioSourceGroup found;
    for (auto& [role, groups] : audioGroups) {
        auto group = groups.find(key);
        if (group == groups.end()) continue;
        found.Source = NameOf(role);
        found.Groups.push_back(group->second);
    }
    return found;
}
eAudioSource AudioManager::GetSourceFromKey(const std::string& key) const {
    return ParseEnum(GetSourceGroup(key).Source, eAudioSource::NONE);
}

// Never the same clip twice in a row, if the group has several. Fewer than four clips take turns.
Ptr<const AudioClip> AudioManager::GetRandomAudioClip(const AudioGroup& group) {
    if (group.groupID.empty() || group.clips.size() < 4) return GetNextAudioClip(group);
    auto [last, isNew] = previousPlayedClipIndex.try_emplace(group.groupID, -1);
    int count = int(group.clips.size()), index = last->second;
    while (index == last->second) index = Random::Show.Range(0, count);
    return group.GetClipAtIndex(last->second = index);
}
Ptr<const AudioClip> AudioManager::GetNextAudioClip(const AudioGroup& group) {
    if (group.groupID.empty()) return nullptr;
    if (group.clips.size() < 2) return group.GetClipAtIndex(0);
    int& last = previousPlayedClipIndex.try_emplace(group.groupID, -1).first->second;
    last = (last + 1) % int(group.clips.size());
    return group.GetClipAtIndex(last);
}
Ptr<const AudioClip> AudioManager::NextClip(const AudioGroup& group) {
    return group.randomize ? GetRandomAudioClip(group) : GetNextAudioClip(group);
}

bool AudioManager::PutClip(eAudioSource source, const std::string& key, const std::string& clipPath) {
    if (!HasGroup(source, key) || !Resources::Has<AudioClip>(clipPath)) return false;
    AudioGroup& group = audioGroups[source][key];
    group.clips.resize(std::max<std::size_t>(group.clips.size(), 1));
    group.clips.front() = Resources::Load<AudioClip>(clipPath);
    return true;
}
void AudioManager::PlayResourcesAudio(eAudioSource _sourceName, const std::string& key,
                                      const std::string& clipPathWithName) {
    if (!PutClip(_sourceName, key, clipPathWithName) || !GetAudioSource(_sourceName)) return;
    const AudioGroup& group = audioGroups[_sourceName][key];
    GetAudioSource(_sourceName)->PlayAudio(group.GetClip(), group.volume, false, group.GetPitch(), 0);
}
