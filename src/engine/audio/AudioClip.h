#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

namespace engine {

// A sound, from a ".wav" or ".ogg" file, or made by code. Sounds of ".ogg" files are kept compressed.
struct AudioClip {
    std::string name;
    int rate = 44100;
    int channels = 1;                   // 1 or 2; only sounds with one channel can have a position in the scene
    std::vector<std::int16_t> samples;  // channels alternate; empty if compressed
    std::string packed;
    std::int64_t packedLength = 0;  // number of samples per channel

    double Length() const {
        return double(packed.empty() ? std::int64_t(samples.size()) / channels : packedLength) / rate;
    }
    std::vector<std::int16_t> Unpack() const;
    static Ptr<const AudioClip> FromSamples(std::string name, int rate, const std::vector<float>& mono);
    static Result<AudioClip> ReadWav(std::string_view bytes);
};

}  // namespace engine

using engine::AudioClip;
