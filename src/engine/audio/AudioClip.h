#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

namespace engine {

// A sound in memory, loaded by path through Resources (".wav" or ".ogg") or made by code. One from an ".ogg" file stays
// packed until it is to be heard: a game without a sound card only needs its length.
struct AudioClip {
    std::string name;
    int rate = 44100;
    int channels = 1;                   // 1 or 2; only those with one have a place in space
    std::vector<std::int16_t> samples;  // of all channels in turn; none while packed
    std::string packed;                 // the ".ogg" file
    std::int64_t packedLength = 0;      // samples of one channel

    double Length() const {  // seconds
        return double(packed.empty() ? std::int64_t(samples.size()) / channels : packedLength) / rate;
    }
    std::vector<std::int16_t> Unpack() const;  // 1 ms for 0.3 s of sound or more; safe on a worker
    static Ptr<const AudioClip> FromSamples(std::string name, int rate, const std::vector<float>& mono);
    static Result<AudioClip> ReadWav(std::string_view bytes);
};

}  // namespace engine

using engine::AudioClip;
