#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioOutput.h"
#include "engine/scene/Time.h"

namespace engine {

AudioSource::AudioSource() { AudioOutput::Add(this); }
AudioSource::~AudioSource() { AudioOutput::Remove(this); }

void AudioSource::SetClip(Ptr<const AudioClip> clip) {
    Stop();
    clip_ = std::move(clip);
}
void AudioSource::SetPitch(float pitch) {
    pitch = std::max(pitch, 0.01f);
    if (pitch == pitch_) return;
    if (state_ == State::Playing && Time::Unscaled() > since_) before_ = Played(), since_ = Time::Unscaled();
    pitch_ = pitch;
}
void AudioSource::SetLoop(bool loop) {
    if (!loop && loop_ && IsPlaying() && Played() > 0) before_ = Position(), since_ = Time::Unscaled();
    loop_ = loop;
}

void AudioSource::Play(double delay) { PlayAt(Time::Unscaled() + std::max(delay, 0.0)); }
void AudioSource::PlayAt(double audioClock) {
    if (!clip_) return Stop();
    since_ = std::max(audioClock, Time::Unscaled());
    before_ = 0;
    state_ = State::Playing;
    ++plays_;
}
void AudioSource::Pause() {
    if (!IsPlaying()) return;
    before_ = Played();
    state_ = State::Paused;
}
void AudioSource::Resume() {
    if (state_ != State::Paused) return;
    // A source paused before its start still waits for the rest of its delay.
    since_ = Time::Unscaled() + std::max(-before_, 0.0);
    before_ = std::max(before_, 0.0);
    state_ = State::Playing;
    ++plays_;
}
void AudioSource::Stop() { state_ = State::Stopped; }

bool AudioSource::IsPlaying() const {
    return state_ == State::Playing && clip_ && (loop_ ? clip_->Length() > 0 : Played() < clip_->Length());
}
double AudioSource::Played() const {
    if (state_ == State::Paused) return before_;
    double passed = Time::Unscaled() - since_;
    return passed < 0 ? passed : before_ + passed * pitch_;
}
double AudioSource::Position() const {
    double length = clip_ ? clip_->Length() : 0;
    if (state_ == State::Stopped || length <= 0) return 0;
    double played = std::max(Played(), 0.0);
    return loop_ ? std::fmod(played, length) : std::min(played, length);
}

}  // namespace engine
