#include "engine/audio/Audio.h"
#include "engine/base/Random.h"
#include "fight/audio/AudioManager.h"

namespace {
// The opponent's robot has the same sounds as the player's.
eAudioSource GroupSource(eAudioSource source) {
    if (source == eAudioSource::ENEMY) return eAudioSource::PLAYER;
    return source == eAudioSource::ENEMY_STATE ? eAudioSource::PLAYER_STATE : source;
}
}  // namespace

void AudioManager::PlayAudio(eAudioSource source, const std::string& key, bool loop, float delay) {
    AudioManagerSource* target = GetAudioSource(source);
    if (!target || !HasGroups(GroupSource(source))) return;
    AudioGroup group = GroupOf(GroupSource(source), key);
    target->PlayAudio(group.GetClip(), group.volume, loop, group.GetPitch(), delay);
}
void AudioManager::PlayAudioWithFade(eAudioSource source, const std::string& key, bool loop, float delay) {
    PlayAudio(source, key, loop, delay);
    if (HasGroup(GroupSource(source), key)) FadeInAudio(source, 0.5f, GroupOf(GroupSource(source), key).volume);
}
void AudioManager::PlayAudioQueued(eAudioSource source, const std::string& key, bool loop, float fadeIn, float fadeOut,
                                   float prevFadeOut, float delay) {
    AudioManagerSource* target = GetAudioSource(source);
    if (!target || !HasGroups(source)) return;
    AudioGroup group = GroupOf(source, key);
    target->PlayAudioQueued(group.GetClip(), group.volume, loop, group.GetPitch(), fadeIn, fadeOut, prevFadeOut, delay);
}
void AudioManager::FadeAudio(eAudioSource source, float fade) {
    if (AudioManagerSource* target = GetAudioSource(source)) target->FadeAudio(fade);
}
void AudioManager::FadeInAudio(eAudioSource source, float fadeSpeed, float targetVolume) {
    if (AudioManagerSource* target = GetAudioSource(source)) target->FadeInAudio(fadeSpeed, targetVolume);
}
void AudioManager::StopAudio(eAudioSource source) {
    if (AudioManagerSource* target = GetAudioSource(source)) target->StopAudio();
}

bool AudioManager::MaySpeak(eAudioSource source) const {
    bool isSpeaker = source == eAudioSource::VOICE_COMM1 || source == eAudioSource::VOICE_COMM2;
    return isSpeaker && HasGroups(source);
}

void AudioManager::PlayVO(const std::string& key) {
    eAudioSource source = GetSourceFromKey(key);
    if (source != eAudioSource::NONE) PlayVO(source, key, false, false, 0);
}

void AudioManager::PlayVO(eAudioSource source, const std::string& key, bool loop, bool force, float _delay) {
    if (!MaySpeak(source)) return;
    AudioManagerSource& speaker = *GetAudioSource(source);
    AudioGroup group = GroupOf(source, key);
    bool overrides =
        group.overrideProbability > 0 ? Random::Show.Range(0.1f, 100.0f) <= group.overrideProbability : force;
    if (speaker.IsPlaying() && (!overrides || _StopVoOverRide)) return;
    Ptr<const AudioClip> clip = NextClip(group);
    if (!clip) return;
    if (overrides) RestartRoutine("checkToSkipForceVO", checkToSkipForceVO(_delay));
    speaker.PlayAudio(clip, group.volume, loop, group.GetPitch(), _delay);
}
// After a line that may interrupt others, no line is interrupted until the first commentator is silent.
Routine AudioManager::checkToSkipForceVO(float _delay) {
    _StopVoOverRide = true;
    co_await Seconds(_delay + 0.1f);
    co_await While([this] { return VOICE_COMMENTARY_1->IsPlaying(); });
    _StopVoOverRide = false;
}

void AudioManager::FadeVO(eAudioSource source, float fade) {
    if (MaySpeak(source)) FadeAudio(source, fade);
}
void AudioManager::PauseVO(bool pause) {
    isVoicePaused_ = pause;
    VOICE_COMMENTARY_1->PauseAudio(pause);
    VOICE_COMMENTARY_2->PauseAudio(pause);
}

AudioManagerSource* AudioManager::TakeShot(eAudioSource role) {
    auto& idle = deactivePoolDict[role];
    if (idle.empty()) {
        SceneObject* object = SceneObject::New("Shot", &Object());
        return object->Add<AudioManagerSource>(role, &engine::Audio::Effects());
    }
    AudioManagerSource* shot = idle.front().Get();
    idle.erase(idle.begin());
    shot->Object().SetActive(true);
    return shot;
}
void AudioManager::Retire(eAudioSource role, std::size_t index) {
    auto& active = activePoolDict[role];
    AudioManagerSource& shot = *active[index];
    shot.StopAudio();
    shot.Object().SetActive(false);
    deactivePoolDict[role].push_back(active[index]);
    active.erase(active.begin() + std::ptrdiff_t(index));
}

SceneObject* AudioManager::PlayShot(eAudioSource role, int _playerNo, const std::string& sndName, glm::vec3 pt,
                                    float delay) {
    if (!HasGroups(role)) return nullptr;
    AudioGroup group = GroupOf(role, sndName);
    Ptr<const AudioClip> clip = group.GetClip();
    if (group.groupID.empty() || !clip) return nullptr;
    AudioManagerSource& shot = *TakeShot(role);
    shot.Object().name = std::to_string(_playerNo) + "_SoundGO_" + sndName;
    shot.transform().SetPosition(pt);
    shot.PlaceAt(pt);
    shot.SetVolume(_volumeSFX);
    shot.PlayAudio(clip, group.volume, false, group.GetPitch(), delay);
    activePoolDict[role].emplace_back(&shot);
    CallLater("MoveToDeactivePool", float(clip->Length()) + delay + 0.1f, [this] { MoveToDeactivePool(); });
    return &shot.Object();
}
SceneObject* AudioManager::PlaySoundAtPoint(int _playerNo, const std::string& sndName, glm::vec3 pt, float delay) {
    return PlayShot(eAudioSource::PLAYER, _playerNo, sndName, pt, delay);
}
SceneObject* AudioManager::PlaySoundBaseOnRobotSize(int _playerNo, eRobotSize _category, const std::string& sndName,
                                                    glm::vec3 pt, float delay) {
    auto role = eAudioSource(int(eAudioSource::FEMALE) + int(_category));
    if (role < eAudioSource::FEMALE || role > eAudioSource::HEAVY_WEIGHT) return nullptr;
    return PlayShot(role, _playerNo, sndName, pt, delay);
}

void AudioManager::MoveToDeactivePool() {
    for (auto& [role, active] : activePoolDict)
        for (std::size_t i = active.size(); i-- > 0;)
            if (!active[i]->IsPlaying()) Retire(role, i);
}
void AudioManager::StopAudio(int _playerNo, eAudioSource _source, const std::string& _sndName) {
    std::string name = std::to_string(_playerNo) + "_SoundGO_" + _sndName;
    auto& active = activePoolDict[_source];
    for (std::size_t i = active.size(); i-- > 0;)
        if (active[i]->Object().name == name && active[i]->IsPlaying()) Retire(_source, i);
}
void AudioManager::ClearAudioPool() {
    for (Pool* pool : {&activePoolDict, &deactivePoolDict}) {
        for (auto& [role, shots] : *pool)
            for (auto& shot : shots) Destroy(&shot->Object());
        pool->clear();
    }
}
