#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/Result.h"

namespace engine {

// A sound in memory, loaded by path through Resources (".wav" or ".ogg") or made by code.
struct AudioClip {
    std::string name;
    int rate = 44100;
    int channels = 1;                   // 1 or 2; only those with one have a place in space
    std::vector<std::int16_t> samples;  // of all channels in turn

    double Length() const { return samples.empty() ? 0 : double(samples.size()) / channels / rate; }  // seconds
    static Ptr<const AudioClip> FromSamples(std::string name, int rate, const std::vector<float>& mono);
    static Result<AudioClip> ReadWav(std::string_view bytes);
};

}  // namespace engine

using engine::AudioClip;
