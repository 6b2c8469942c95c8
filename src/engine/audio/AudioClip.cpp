#include "engine/audio/AudioClip.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <mutex>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/resources/Resources.h"

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wall"
#pragma GCC diagnostic ignored "-Wextra"
#define STB_VORBIS_NO_STDIO
#define STB_VORBIS_NO_PUSHDATA_API
#include <stb/stb_vorbis.h>
#undef L
#undef C
#undef R
#pragma GCC diagnostic pop

namespace engine {
namespace {

template <class T>
T Number(std::string_view bytes, std::size_t at) {
    T value{};
    if (at + sizeof(T) <= bytes.size()) std::memcpy(&value, bytes.data() + at, sizeof(T));
    return value;
}

std::string_view Chunk(std::string_view bytes, std::string_view name) {
    for (std::size_t at = 12; at + 8 <= bytes.size();) {
        std::size_t size = Number<std::uint32_t>(bytes, at + 4);
        if (bytes.substr(at, 4) == name) return bytes.substr(at + 8, size);
        at += 8 + size + size % 2;
    }
    return {};
}

std::uint32_t SumOfPage(std::string_view page) {
    static const auto table = [] {
        std::array<std::uint32_t, 256> sums{};
        for (std::uint32_t i = 0; i < sums.size(); ++i) {
            sums[i] = i << 24;
            for (int bit = 0; bit < 8; ++bit) sums[i] = sums[i] << 1 ^ (sums[i] >> 31 ? 0x04c11db7u : 0u);
        }
        return sums;
    }();
    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < page.size(); ++i) {
        const std::uint32_t byte = i >= 22 && i < 26 ? 0 : static_cast<unsigned char>(page[i]);
        sum = sum << 8 ^ table[sum >> 24 ^ byte];
    }
    return sum;
}

// False if a page of the Ogg file is damaged: it could crash the decoder.
bool IsWholeOgg(std::string_view bytes) {
    constexpr std::size_t Head = 27;
    while (!bytes.empty()) {
        if (!bytes.starts_with("OggS") || bytes.size() < Head) return false;
        std::size_t size = Head + Number<std::uint8_t>(bytes, 26);  // byte 26 tells how many one-byte sizes follow
        if (bytes.size() < size) return false;
        for (char part : bytes.substr(Head, size - Head)) size += static_cast<unsigned char>(part);
        if (bytes.size() < size || SumOfPage(bytes.substr(0, size)) != Number<std::uint32_t>(bytes, 22)) return false;
        bytes.remove_prefix(size);
    }
    return true;
}

Result<AudioClip> ReadOgg(std::string bytes) {
    std::size_t head = bytes.find("\x01vorbis"), last = bytes.rfind("OggS");
    if (head == bytes.npos) return Fail("no Vorbis sound");
    AudioClip clip;
    clip.channels = Number<std::uint8_t>(bytes, head + 11);
    clip.rate = int(Number<std::uint32_t>(bytes, head + 12));
    clip.packedLength = Number<std::int64_t>(bytes, last + 6);
    constexpr std::int64_t Longest = 3600;  // seconds
    if (clip.channels < 1 || clip.channels > 2 || clip.rate < 1000 || clip.packedLength < 0 ||
        clip.packedLength / clip.rate > Longest)
        return Fail("not a sound of one or two channels");
    clip.packed = std::move(bytes);
    return clip;
}

Result<std::shared_ptr<const void>> LoadClip(const std::string& file) {
    std::string bytes = TRY(Files::Read(file));
    AudioClip clip = TRY(bytes.starts_with("OggS") ? ReadOgg(std::move(bytes)) : AudioClip::ReadWav(bytes));
    std::size_t name = file.rfind('/') + 1;
    clip.name = file.substr(name, file.rfind('.') - name);
    return std::shared_ptr<const void>(std::make_shared<AudioClip>(std::move(clip)));
}
[[maybe_unused]] const bool registered = Resources::Register(typeid(AudioClip), {{".wav", ".ogg"}, LoadClip});

}  // namespace

std::vector<std::int16_t> AudioClip::Unpack() const {
    if (packed.empty()) return samples;
    std::vector<std::int16_t> unpacked(std::size_t(packedLength) * std::size_t(channels));
    if (!IsWholeOgg(packed)) {
        Log::Warn("Audio", "the sound {} is damaged, so it stays silent", name);
        return unpacked;
    }
    // Opening isn't thread-safe, because it fills a table that all decoders share.
    static std::mutex opening;
    stb_vorbis* sound = nullptr;
    {
        std::lock_guard lock(opening);
        int trouble = 0;
        sound = stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(packed.data()), int(packed.size()),
                                       &trouble, nullptr);
    }
    if (sound && sound->channels == channels)
        stb_vorbis_get_samples_short_interleaved(sound, channels, unpacked.data(), int(unpacked.size()));
    if (sound) stb_vorbis_close(sound);
    return unpacked;
}

Ptr<const AudioClip> AudioClip::FromSamples(std::string name, int rate, const std::vector<float>& mono) {
    auto clip = Make<AudioClip>();
    clip->name = std::move(name);
    clip->rate = rate;
    clip->samples.reserve(mono.size());
    for (float sample : mono)
        clip->samples.push_back(std::int16_t(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)));
    return clip;
}

Result<AudioClip> AudioClip::ReadWav(std::string_view bytes) {
    if (!bytes.starts_with("RIFF") || bytes.substr(std::min<std::size_t>(8, bytes.size()), 4) != "WAVE")
        return Fail("not a WAV file");
    std::string_view format = Chunk(bytes, "fmt "), data = Chunk(bytes, "data");
    AudioClip clip;
    clip.channels = Number<std::uint16_t>(format, 2);
    clip.rate = int(Number<std::uint32_t>(format, 4));
    int bits = Number<std::uint16_t>(format, 14);
    if (Number<std::uint16_t>(format, 0) != 1 || (bits != 8 && bits != 16) || clip.channels < 1 || clip.channels > 2 ||
        clip.rate < 1000)
        return Fail("only plain samples of 8 or 16 bits with one or two channels can be played");
    if (bits == 16) {
        clip.samples.resize(data.size() / 2);
        std::memcpy(clip.samples.data(), data.data(), clip.samples.size() * 2);
    } else {
        for (char byte : data) clip.samples.push_back(std::int16_t((static_cast<unsigned char>(byte) - 128) * 256));
    }
    return clip;
}

}  // namespace engine
