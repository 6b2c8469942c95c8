#pragma once
#include "engine/audio/AudioSource.h"
#include "engine/scene/Component.h"

enum class eAudioSource : int;

// One source of sound. Calls that play or stop the sound, or fade it in or out, end an earlier fade or wait.
class AudioManagerSource : public Component {
public:
    AudioManagerSource(eAudioSource role,
                       engine::AudioMixer* mixer);  // null: only the master mixer changes the sound

    void PlayAudio(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float delay);
    void PlayAudio(float volume, bool loop, float pitch, float delay);  // plays the clip that was set before
    void PlayAudioShedule(float volume, bool loop, float pitch, double startTime);  // `startTime`: on the audio clock
    // After `delay`, the current clip fades out within `prevFadeOut` seconds. Then `clip` fades in within `fadeIn`
    // seconds, and at its end it fades out within `fadeOut` seconds. 0: no such fade.
    void PlayAudioQueued(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float fadeIn, float fadeOut,
                         float prevFadeOut, float delay);
    void FadeTo(float volume, float seconds);
    void FadeAudio(float fade);  // fades out, then stops
    void FadeInAudio(float fadeSpeed, float targetVolume);
    void StopAudio();  // also forgets the clip, so that it can't be played again without being set
    void StopAudioWithoutRemovingClip();
    void PauseAudio(bool pause);
    void LoadAudioClip(Ptr<const AudioClip> clip) { audio_.SetClip(std::move(clip)); }
    void PlaceAt(glm::vec3 place) { audio_.SetPlace(place); }

    // Also true while a clip waits for its turn or is paused, so that no other sound takes its place.
    bool IsPlaying() const { return audio_.IsPlaying() || audio_.IsPaused() || IsRoutineRunning("DelayedPlayQueued"); }
    const Ptr<const AudioClip>& Clip() const { return audio_.Clip(); }
    bool IsPaused() const { return audio_.IsPaused(); }
    float EngineVolume() const { return audio_.Volume(); }
    float Volume() const { return currentVolume; }
    void SetVolume(float factor);  // the player's setting: 0 is muted, 1 is full

    const eAudioSource source;
    bool Paused = false;  // fades stand still while this is set

private:
    void Begin(float volume, bool loop, float pitch);
    void Set(float volume, bool loop, float pitch);
    void SetClipVolume(float volume);
    struct Queued {
        Ptr<const AudioClip> clip;
        float volume = 1;
        bool loop = false;
        float pitch = 1, fadeIn = 0, fadeOut = 0, prevFadeOut = 0, delay = 0;
    };
    Routine DelayedPlayQueued(Queued next);
    Routine DelayedFadeAudio(float fade);
    Routine Fade(float from, float to, float seconds);  // also ends when the clip stops playing

    float currentVolume = 1, currentClipVolume = 0;
    AudioSource audio_;
};
