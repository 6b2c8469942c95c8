#pragma once
#include "engine/audio/AudioSource.h"
#include "engine/scene/Component.h"

enum class eAudioSource : int;

// One source of sound with its role: how loud the player wants it, fades, and clips that wait for the one before them.
// Whatever it is told to do ends the fade or the wait that it was in.
class AudioManagerSource : public Component {
public:
    AudioManagerSource(eAudioSource role,
                       engine::AudioMixer* mixer);  // no mixer: only the master muffles it

    void PlayAudio(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float delay);
    void PlayAudio(float volume, bool loop, float pitch, float delay);              // the clip that is set
    void PlayAudioShedule(float volume, bool loop, float pitch, double startTime);  // of the audio clock
    // After `delay` the clip that plays fades out, and this one in; it fades out again before its own end. Where a time
    // is 0, that comes at once.
    void PlayAudioQueued(Ptr<const AudioClip> clip, float volume, bool loop, float pitch, float fadeIn, float fadeOut,
                         float prevFadeOut, float delay);
    void FadeTo(float volume, float seconds);  // and plays on
    void FadeAudio(float fade);                // out, then stops
    void FadeInAudio(float fadeSpeed, float targetVolume);
    void StopAudio();  // and forgets the clip
    void StopAudioWithoutRemovingClip();
    void PauseAudio(bool pause);
    void LoadAudioClip(Ptr<const AudioClip> clip) { audio_.SetClip(std::move(clip)); }
    void PlaceAt(glm::vec3 place) { audio_.SetPlace(place); }  // heard from there

    // Also what waits for its turn, or for the end of a pause: nobody takes its place.
    bool IsPlaying() const { return audio_.IsPlaying() || audio_.IsPaused() || IsRoutineRunning("DelayedPlayQueued"); }
    const Ptr<const AudioClip>& Clip() const { return audio_.Clip(); }
    bool IsPaused() const { return audio_.IsPaused(); }
    float EngineVolume() const { return audio_.Volume(); }
    float Volume() const { return currentVolume; }
    void SetVolume(float factor);  // the player's: 0 muted, 1 full

    const eAudioSource source;
    bool Paused = false;  // fades hold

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
    Routine Fade(float from, float to, float seconds);  // while it plays

    float currentVolume = 1, currentClipVolume = 0;
    AudioSource audio_;
};
