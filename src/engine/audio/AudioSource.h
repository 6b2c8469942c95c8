#pragma once
#include <glm/vec3.hpp>

#include "engine/audio/AudioClip.h"

namespace engine {

class AudioMixer;

// Plays one clip at a time, by the game's clock. The time scale doesn't slow sounds down.
class AudioSource {
public:
    AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;
    ~AudioSource();

    void SetClip(Ptr<const AudioClip> clip);
    const Ptr<const AudioClip>& Clip() const { return clip_; }
    void SetVolume(float volume) { volume_ = volume; }
    float Volume() const { return volume_; }
    void SetPitch(float pitch);  // 1 is normal, 2 is twice as fast and high
    float Pitch() const { return pitch_; }
    void SetLoop(bool loop);
    bool Loop() const { return loop_; }
    void SetMixer(AudioMixer* mixer) { mixer_ = mixer; }  // null means the master mixer
    void SetPlace(glm::vec3 place) { place_ = place, placed_ = true; }

    void Play(double delay = 0);
    // Plays the clip from this time of `Audio::Clock` on. The start can be exact to the sample, but not for looped
    // clips.
    void PlayAt(double audioClock);
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const;  // also true while the source waits for its start, but not while paused
    bool IsPaused() const { return state_ == State::Paused; }
    double Position() const;  // seconds into the clip

private:
    friend class AudioOutput;
    enum class State : unsigned char { Stopped, Playing, Paused };
    double Played() const;  // seconds of the clip played since its start, loops included; negative before the start

    Ptr<const AudioClip> clip_;
    AudioMixer* mixer_ = nullptr;
    glm::vec3 place_{0};
    float volume_ = 1, pitch_ = 1;
    bool loop_ = false, placed_ = false;
    State state_ = State::Stopped;
    double since_ = 0, before_ = 0;  // while playing: at the clock time `since_`, `before_` seconds had been played
    unsigned plays_ = 0;             // grows with each start, so that the output notices
};

}  // namespace engine

using engine::AudioSource;
