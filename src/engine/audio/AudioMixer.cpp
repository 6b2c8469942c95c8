#include "engine/audio/AudioMixer.h"

#include <algorithm>

#include "engine/scene/Time.h"

namespace engine {

void AudioMixer::TransitionTo(std::string_view name, double seconds) {
    auto found = snapshots_.find(std::string(name));
    if (found == snapshots_.end()) return;
    from_ = Now();
    to_ = found->second;
    current_ = name;
    start_ = Time::Unscaled();
    length_ = seconds;
}

AudioMixer::Snapshot AudioMixer::Now() const {
    double passed = Time::Unscaled() - start_;
    if (length_ <= 0 || passed >= length_) return to_;
    auto part = float(std::max(passed, 0.0) / length_);
    return {from_.volume + (to_.volume - from_.volume) * part, from_.muffle + (to_.muffle - from_.muffle) * part};
}

}  // namespace engine
