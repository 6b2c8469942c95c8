#include "fight/audio/AudioManagerSource.h"

#include "engine/scene/Time.h"

AudioManagerSource::AudioManagerSource(eAudioSource role, engine::AudioMixer* mixer) : source(role) {
    audio_.SetMixer(mixer);
}

void AudioManagerSource::SetVolume(float factor) {
    currentVolume = factor;
    SetClipVolume(currentClipVolume);
}
void AudioManagerSource::SetClipVolume(float volume) {
    currentClipVolume = volume;
    audio_.SetVolume(currentVolume * volume);
}

void AudioManagerSource::Begin(float volume, bool loop, float pitch) {
    StopAllRoutines();
    Set(volume, loop, pitch);
}
void AudioManagerSource::Set(float volume, bool loop, float pitch) {
    audio_.SetLoop(loop);
    audio_.SetPitch(pitch);
    SetClipVolume(volume);
}
void AudioManagerSource::PlayAudio(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float delay) {
    audio_.SetClip(std::move(clip));
    PlayAudio(volume, loop, pitch, delay);
}
void AudioManagerSource::PlayAudio(float volume, bool loop, float pitch, float delay) {
    Begin(volume, loop, pitch);
    audio_.Play(delay);
}
void AudioManagerSource::PlayAudioShedule(float volume, bool loop, float pitch, double startTime) {
    Begin(volume, loop, pitch);
    audio_.PlayAt(startTime);
}

void AudioManagerSource::StopAudio() {
    StopAllRoutines();
    audio_.SetClip(nullptr);
}
void AudioManagerSource::StopAudioWithoutRemovingClip() {
    StopAllRoutines();
    audio_.Stop();
}
void AudioManagerSource::PauseAudio(bool pause) { pause ? audio_.Pause() : audio_.Resume(); }

void AudioManagerSource::FadeAudio(float fade) {
    if (fade <= 0) return StopAudio();
    StopAllRoutines();
    StartRoutine("DelayedFadeAudio", DelayedFadeAudio(fade));
}
void AudioManagerSource::FadeInAudio(float fadeSpeed, float targetVolume) {
    StopAllRoutines();
    if (fadeSpeed > 0) StartRoutine("DelayedFadeInAudio", Fade(0, targetVolume, fadeSpeed));
}

void AudioManagerSource::FadeTo(float volume, float seconds) {
    RestartRoutine("Fade", Fade(currentClipVolume, volume, seconds));
}

Routine AudioManagerSource::DelayedFadeAudio(float fade) {
    co_await Fade(currentClipVolume, 0, fade);
    audio_.SetClip(nullptr);
}

Routine AudioManagerSource::Fade(float from, float to, float seconds) {
    float step = (to - from) / seconds * Time::UnscaledDelta();
    for (float volume = from; audio_.IsPlaying() || audio_.IsPaused();) {
        if (!Paused && !audio_.IsPaused()) volume += step;
        bool isThere = step > 0 ? volume >= to : volume <= to;
        SetClipVolume(isThere ? to : volume);
        if (isThere) co_return;
        co_await NextFrame();
    }
}

void AudioManagerSource::PlayAudioQueued(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float fadeIn,
                                         float fadeOut, float prevFadeOut, float delay) {
    StopAllRoutines();
    StartRoutine("DelayedPlayQueued",
                 DelayedPlayQueued({std::move(clip), volume, loop, pitch, fadeIn, fadeOut, prevFadeOut, delay}));
}

Routine AudioManagerSource::DelayedPlayQueued(Queued next) {
    if (next.delay > 0) co_await Seconds(next.delay);
    if (audio_.IsPlaying() && next.prevFadeOut > 0) co_await Fade(currentClipVolume, 0, next.prevFadeOut);
    audio_.SetClip(next.clip);
    if (!next.clip) co_return;
    Set(next.volume, next.loop, next.pitch);
    if (next.fadeIn > 0) SetClipVolume(0);
    audio_.Play(0);
    if (next.fadeIn > 0) co_await Fade(0, next.volume, next.fadeIn);
    if (next.fadeOut <= 0) co_return;
    co_await Seconds(float(next.clip->Length()) - next.prevFadeOut - next.fadeIn - next.fadeOut);
    co_await Fade(currentClipVolume, 0, next.fadeOut);
}
