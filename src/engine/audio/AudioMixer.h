#pragma once
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace engine {

// Controls the volume of a group of sounds. A mixer has named settings and can move between them.
class AudioMixer {
public:
    struct Snapshot {
        float volume = 1;
        float muffle = 0;  // 0 is clear, 1 sounds as if heard through a wall
    };

    void Define(std::string_view name, Snapshot snapshot) { snapshots_[std::string(name)] = snapshot; }
    // Moves to the settings called `name` within `seconds`. Does nothing if the mixer has no settings of this name.
    void TransitionTo(std::string_view name, double seconds);
    Snapshot Now() const;
    const std::string& Current() const { return current_; }

private:
    OrderedMap<std::string, Snapshot> snapshots_{{"Default", {}}};
    std::string current_ = "Default";
    Snapshot from_, to_;
    double start_ = 0, length_ = 0;
};

}  // namespace engine

using engine::AudioMixer;
