#include "fight/audio/AudioManager.h"

#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "fight/arena/ArenaFile.h"
#include "fight/audio/FightCommentary.h"
#include "fight/audio/FightSounds.h"
#include "fight/match/ArenaScenes.h"

Ref<AudioManager> AudioManager::_instance;
bool AudioManager::_loaded = false;

AudioManager* AudioManager::Instance() { return _instance.Get(); }
bool AudioManager::Loaded() { return _loaded && _instance; }

AudioManager* AudioManager::Create() {
    if (_instance) return _instance.Get();
    if (Window::IsOpen()) Audio::Open();
    SceneObject* object = SceneObject::New("AudioManager");
    auto* manager = object->Add<AudioManager>();
    object->Add<FightCommentary>();
    object->Add<FightSounds>();
    object->Add<MenuSounds>();
    return manager;
}

namespace {

struct Setting {
    AudioMixer& mixer;
    const char* name;
    AudioMixer::Snapshot snapshot;
};

void DefineSnapshots() {
    AudioMixer &master = Audio::Master(), &music = Audio::Music(), &effects = Audio::Effects(), &voice = Audio::Voice();
    const Setting settings[] = {
        {master, "Default", {0.8f, 0}},
        {master, "Paused", {0.4f, 0.75f}},
        {master, "SlowMotion", {0.9f, 0.35f}},
        {effects, "SlowMotion", {0.8f, 0.5f}},
        {effects, "Pindown", {0.7f, 0.4f}},
        {music, "Init", {1, 0}},
        {music, "FTUE", {0.7f, 0}},
        {music, "Special", {0.45f, 0.2f}},
        {music, "SpecialFTUE", {0.35f, 0.2f}},
        {music, "RipOff", {0.35f, 0.3f}},
        {music, "RipOffFTUE", {0.3f, 0.3f}},
        {music, "RoundEnd", {0.5f, 0.4f}},
        {music, "RoundEndFTUE", {0.4f, 0.4f}},
    };
    for (const Setting& setting : settings) setting.mixer.Define(setting.name, setting.snapshot);
    // All sounds are quieter than in their files, so that there is room for all of them at once.
    master.TransitionTo("Default", 0);
    for (const std::string& arena : ArenaScenes::Names()) {
        ArenaSound sound = ArenaSound::Of(arena);
        voice.Define(arena, {sound.volume, sound.muffle});
    }
}

AudioMixer* MixerOf(eAudioSource role) {
    switch (role) {
        case eAudioSource::MUSIC:
            return &Audio::Music();
        case eAudioSource::VOICE_COMM1:
        case eAudioSource::VOICE_COMM2:
            return &Audio::Voice();
        case eAudioSource::UI:
        case eAudioSource::UI_STATE:
            return nullptr;
        default:
            return &Audio::Effects();
    }
}

bool IsCommentatorsRole(eAudioSource role) {
    return role == eAudioSource::VOICE_COMM1 || role == eAudioSource::VOICE_COMM2;
}

}  // namespace

void AudioManager::Created() {
    if (_instance) return Destroy(&Object());
    _instance = this;
    Object().KeepAcrossScenes();
    DefineSnapshots();
    for (eAudioSource role :
         {eAudioSource::ENEMY, eAudioSource::ENEMY_STATE, eAudioSource::PLAYER, eAudioSource::PLAYER_STATE,
          eAudioSource::ENVIRONMENT, eAudioSource::AMBIENT, eAudioSource::UI, eAudioSource::UI_STATE,
          eAudioSource::VOICE_COMM1, eAudioSource::VOICE_COMM2, eAudioSource::CROWD})
        audioSources[role] = AddSource(role);
    for (std::size_t layer = 0; layer < engine::EnumValues<eMusicLayers>().size(); ++layer)
        musicSources.push_back(AddSource(eAudioSource::MUSIC));
    VOICE_COMMENTARY_1 = audioSources[eAudioSource::VOICE_COMM1];
    VOICE_COMMENTARY_2 = audioSources[eAudioSource::VOICE_COMM2];
    crowdSource = audioSources[eAudioSource::CROWD];
}
void AudioManager::Destroyed() {
    if (_instance == this) _instance = nullptr, _loaded = false;
}

AudioManagerSource* AudioManager::AddSource(eAudioSource role) {
    SceneObject* object = SceneObject::New(std::string(NameOf(role)), &Object());
    CachedAudioManagerSources.emplace_back(object->Add<AudioManagerSource>(role, MixerOf(role)));
    return CachedAudioManagerSources.back().Get();
}

// While the window is minimised or a sponsor's film runs, sounds that begin are paused, too, such as the music of an
// arena that has just loaded.
void AudioManager::LateUpdate() {
    if (isAway_ || isFilmShown_) PauseAll();
    if (const Camera* camera = Camera::Main())
        Audio::SetListener(camera->transform().Position(), camera->transform().Forward(), {0, 1, 0});
}

void AudioManager::Paused(bool paused) {
    isAway_ = paused;
    PauseAll();
}
void AudioManager::GiveWayToFilm(bool isShown) {
    isFilmShown_ = isShown;
    PauseAll();
}
// Pauses all sounds, or lets them go on. In a paused fight, the commentators stay silent when the player comes back to
// the window.
void AudioManager::PauseAll() {
    for (auto& source : CachedAudioManagerSources) source->PauseAudio(isAway_ || isFilmShown_);
    if (isVoicePaused_) PauseVO(true);
}

AudioManagerSource* AudioManager::GetAudioSource(eAudioSource _source) const {
    if (_source == eAudioSource::MUSIC) return musicSources.front().Get();
    auto found = audioSources.find(_source);
    return found == audioSources.end() ? nullptr : found->second.Get();
}

void AudioManager::SetVolumeSFX(float volume) {
    _volumeSFX = volume;
    for (auto& [role, source] : audioSources)
        if (!IsCommentatorsRole(role)) source->SetVolume(volume);
}
void AudioManager::SetVolumeCommentary(float volume) {
    for (auto& source : {VOICE_COMMENTARY_1, VOICE_COMMENTARY_2}) source->SetVolume(volume);
}
void AudioManager::SetVolumeMusic(float volume) {
    for (auto& layer : musicSources) layer->SetVolume(volume);
}

void AudioManager::PauseAudio(bool pause) { IntroAudio(pause, 0); }
void AudioManager::IntroAudio(bool intro, float time) {
    Audio::Master().TransitionTo(intro ? "Paused" : "Default", time);
}
void AudioManager::SlowMotion(bool _enable, float _time) {
    for (AudioMixer* mixer : {&Audio::Master(), &Audio::Effects()})
        mixer->TransitionTo(_enable ? "SlowMotion" : "Default", _time);
}
void AudioManager::SpecialAudio(bool isFTUE, bool special, float time) {
    if (special) SetMusic(isFTUE ? "SpecialFTUE" : "Special", time);
    else MainAudio(isFTUE, time);
}
void AudioManager::RipOffAudio(bool isFTUE, bool intro, float time) {
    if (intro) SetMusic(isFTUE ? "RipOffFTUE" : "RipOff", time);
    else MainAudio(isFTUE, time);
}
void AudioManager::RoundEndAudio(bool isFTUE, bool intro, float time) {
    if (intro) SetMusic(isFTUE ? "RoundEndFTUE" : "RoundEnd", time);
    else MainAudio(isFTUE, time);
}
void AudioManager::MainAudio(bool isFTUE, float time) { SetMusic(isFTUE ? "FTUE" : "Init", time); }
void AudioManager::SetSFX(const std::string& snapshot, float time) { Audio::Effects().TransitionTo(snapshot, time); }
void AudioManager::SetMusic(const std::string& snapshot, float time) { Audio::Music().TransitionTo(snapshot, time); }
void AudioManager::SetVOSnapShot(const std::string& snapshot, float time) {
    Audio::Voice().TransitionTo(snapshot, time);
}
