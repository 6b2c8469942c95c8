#pragma once
#include <glm/vec3.hpp>

#include "engine/audio/AudioClip.h"

namespace engine {

class AudioMixer;

// Plays one clip at a time. What plays, and until when, follows the game's clock, so that it is the same with a sound
// card, without one, and headless; the card only lets it be heard. Time scale does not slow sounds: pitch does.
class AudioSource {
public:
    AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;
    ~AudioSource();

    void SetClip(Ptr<const AudioClip> clip);  // stops the one before
    const Ptr<const AudioClip>& Clip() const { return clip_; }
    void SetVolume(float volume) { volume_ = volume; }
    float Volume() const { return volume_; }
    void SetPitch(float pitch);  // 1 as recorded, 2 twice as fast and high
    float Pitch() const { return pitch_; }
    void SetLoop(bool loop);
    bool Loop() const { return loop_; }
    void SetMixer(AudioMixer* mixer) { mixer_ = mixer; }  // none: the master
    void SetPlace(glm::vec3 place) { place_ = place, placed_ = true; }

    void Play(double delay = 0);     // from the clip's start
    void PlayAt(double audioClock);  // to the sample, for music without gaps
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const;  // also while it waits for its start; not while paused
    bool IsPaused() const { return state_ == State::Paused; }
    double Position() const;  // seconds into the clip

private:
    friend class AudioOutput;
    enum class State : unsigned char { Stopped, Playing, Paused };
    double Played() const;  // seconds of clip since its start, loops included; negative before it

    Ptr<const AudioClip> clip_;
    AudioMixer* mixer_ = nullptr;
    glm::vec3 place_{0};
    float volume_ = 1, pitch_ = 1;
    bool loop_ = false, placed_ = false;
    State state_ = State::Stopped;
    double since_ = 0, before_ = 0;  // at clock `since_`, `before_` seconds had played
    unsigned plays_ = 0;             // tells the output of a new start
};

}  // namespace engine

using engine::AudioSource;
