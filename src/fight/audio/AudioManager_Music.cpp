#include "engine/audio/Audio.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/audio/AudioManager.h"

void AudioManager::LoadMusic(int index, const std::string& key) {
    if (!HasGroups(eAudioSource::MUSIC) || index < 0 || index >= int(musicSources.size())) return;
    _randomMusicClip = NextClip(GroupOf(eAudioSource::MUSIC, key));
    if (_randomMusicClip) musicSources[std::size_t(index)]->LoadAudioClip(_randomMusicClip);
}
void AudioManager::PlayMusic(int index, const std::string& key, bool loop) {
    if (!HasGroups(eAudioSource::MUSIC) || index < 0 || index >= int(musicSources.size())) return;
    AudioGroup group = GroupOf(eAudioSource::MUSIC, key);
    _randomMusicClip = NextClip(group);
    musicSources[std::size_t(index)]->PlayAudio(_randomMusicClip, group.volume, loop, 1, 0);
}
void AudioManager::PlayPreAssignMusic(int index, const std::string& key, bool loop) {
    if (!HasGroups(eAudioSource::MUSIC) || index < 0 || index >= int(musicSources.size())) return;
    musicSources[std::size_t(index)]->PlayAudio(GroupOf(eAudioSource::MUSIC, key).volume, loop, 1, 0);
}

double AudioManager::LengthOf(eMusicLayers layer) const {
    const auto& clip = musicSources[std::size_t(layer)]->Clip();
    return clip ? clip->Length() : 0;
}
void AudioManager::PlayLayer(eMusicLayers layer, const char* key, bool loop, double startTime) {
    musicSources[std::size_t(layer)]->PlayAudioShedule(GroupOf(eAudioSource::MUSIC, key).volume, loop, 1, startTime);
}
void AudioManager::PlaySheduleMenuMiusic() {
    if (!HasGroups(eAudioSource::MUSIC)) return;
    double now = Audio::Clock();
    PlayLayer(eMusicLayers::MenuIntro, "Menu_Music_Intro", false, now);
    PlayLayer(eMusicLayers::MenuLoop, "Menu_Music_Loop", true, now + LengthOf(eMusicLayers::MenuIntro));
}
void AudioManager::PlaySheduleIngameMiusic(eMusicLayers _name) {
    if (!HasGroups(eAudioSource::MUSIC)) return;
    double at = Audio::Clock();
    if (_name == eMusicLayers::ArenaIntro) {
        PlayLayer(eMusicLayers::ArenaIntro, "Arena_Music_Intro", false, at);
        at += LengthOf(eMusicLayers::ArenaIntro);
    } else if (_name != eMusicLayers::ArenaBuildUp) return;
    PlayLayer(eMusicLayers::ArenaBuildUp, "Arena_Music_BuildUp", false, at);
    at += LengthOf(eMusicLayers::ArenaBuildUp);
    PlayLayer(eMusicLayers::ArenaLoop, "Arena_Music_Loop", true, at);
    PlayMusicInit(at);
}

// A fight's looped music has several layers. The upper ones use the sources of the menu music, which is silent then.

namespace {
struct UpperLayer {
    eMusicLayers source;
    const char* key;
};
constexpr UpperLayer UpperLayers[] = {
    {eMusicLayers::MenuIntro, "Layer2"}, {eMusicLayers::MenuLoop, "Layer3"}, {eMusicLayers::MenuTransition, "Layer4"}};
}  // namespace

void AudioManager::PlayMusicInit(double startTime) {
    for (const UpperLayer& layer : UpperLayers) {
        if (!HasGroup(eAudioSource::MUSIC, layer.key)) continue;
        LoadMusic(int(layer.source), layer.key);
        musicSources[std::size_t(layer.source)]->PlayAudioShedule(0, true, 1, startTime);
    }
}
void AudioManager::SetMusicIntensity(int index, float time) {
    for (int i = 0; i < int(std::size(UpperLayers)); ++i) {
        const UpperLayer& layer = UpperLayers[i];
        if (!HasGroup(eAudioSource::MUSIC, layer.key)) continue;
        float volume = i < index ? GroupOf(eAudioSource::MUSIC, layer.key).volume : 0;
        musicSources[std::size_t(layer.source)]->FadeTo(volume, time);
    }
}

void AudioManager::FadeMusic(float fade) {
    for (auto& layer : musicSources) layer->FadeAudio(fade);
}
void AudioManager::StopMusic() {
    for (auto& layer : musicSources) layer->StopAudio();
    ResetMusicLoopVars();
}
void AudioManager::StopMusic(int index, bool _removeAsset) {
    if (index < 0 || index >= int(musicSources.size())) return;
    AudioManagerSource& layer = *musicSources[std::size_t(index)];
    _removeAsset ? layer.StopAudio() : layer.StopAudioWithoutRemovingClip();
    if (eMusicLayers(index) == eMusicLayers::ArenaLoop)
        for (const UpperLayer& upper : UpperLayers) musicSources[std::size_t(upper.source)]->StopAudio();
}

void AudioManager::SetMenuMusicSoName() {
    int last = 0, next = 1;
    if (!Menu_Music_SO_File_Name.empty()) {
        last = ParseInt(Split(Menu_Music_SO_File_Name, '_').back());
        do next = Random::Show.Range(1, 4);
        while (next == last);
    }
    Menu_Music_SO_File_Name = "Audio_Menu_" + std::to_string(next);
}
