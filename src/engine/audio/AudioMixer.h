#pragma once
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace engine {

// Sources play through a mixer, all mixers through the master. Each has named settings that it can move between.
class AudioMixer {
public:
    struct Snapshot {
        float volume = 1;
        float muffle = 0;  // 0 clear, 1 as through a wall
    };

    void Define(std::string_view name, Snapshot snapshot) { snapshots_[std::string(name)] = snapshot; }
    // Moves there over that many seconds; a name that the mixer lacks changes nothing.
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
