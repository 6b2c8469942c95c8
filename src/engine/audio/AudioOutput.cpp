#include "engine/audio/AudioOutput.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace engine {

// What the sound card plays for a source.
struct Voice {
    ALuint id = 0, silence = 0;
    unsigned plays = 0;
    bool sounds = false;
    float muffle = 0;
};

struct AudioDevice {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    LPALGENFILTERS genFilters = nullptr;
    LPALFILTERI filterInt = nullptr;
    LPALFILTERF filterFloat = nullptr;
    ALuint filter = 0;
    std::unordered_map<AudioSource*, Voice> voices;
    struct Buffer {
        ALuint id;
        std::weak_ptr<const AudioClip> clip;
    };
    std::unordered_map<const AudioClip*, Buffer> buffers;

    bool Open();
    void Close();
    void DropUnused();
    ALuint BufferOf(const Ptr<const AudioClip>& clip);
    void Release(Voice& voice);
    static void Frame() { AudioOutput::Update(); }
};

namespace {

struct Mixers {
    AudioMixer master, music, effects, voice;
};
Mixers& TheMixers() {
    static auto* mixers = new Mixers;
    static const bool resets = (OnReset([] { *mixers = Mixers(); }), true);
    (void)resets;
    return *mixers;
}
AudioDevice& TheDevice() {
    static auto* device = new AudioDevice;
    return *device;
}

ALuint MakeBuffer(int channels, int rate, const std::vector<std::int16_t>& samples) {
    ALuint id = 0;
    alGenBuffers(1, &id);
    alBufferData(id, channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 ALsizei(samples.size() * sizeof(std::int16_t)), rate);
    return id;
}

}  // namespace

bool AudioDevice::Open() {
    if (device) return true;
    device = alcOpenDevice(nullptr);
    if (!device) return false;
    context = alcCreateContext(device, nullptr);
    alcMakeContextCurrent(context);
    alDistanceModel(AL_INVERSE_DISTANCE_CLAMPED);
    if (alcIsExtensionPresent(device, "ALC_EXT_EFX")) {
        genFilters = reinterpret_cast<LPALGENFILTERS>(alGetProcAddress("alGenFilters"));
        filterInt = reinterpret_cast<LPALFILTERI>(alGetProcAddress("alFilteri"));
        filterFloat = reinterpret_cast<LPALFILTERF>(alGetProcAddress("alFilterf"));
        genFilters(1, &filter);
        filterInt(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    }
    return true;
}

void AudioDevice::Close() {
    if (!device) return;
    for (auto& [source, voice] : voices) Release(voice);
    for (auto& [clip, buffer] : buffers) alDeleteBuffers(1, &buffer.id);
    buffers.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
    device = nullptr, context = nullptr, filter = 0;
}

ALuint AudioDevice::BufferOf(const Ptr<const AudioClip>& clip) {
    auto found = buffers.find(clip.Get());
    if (found != buffers.end()) return found->second.id;
    ALuint id = MakeBuffer(clip->channels, clip->rate, clip->samples);
    buffers[clip.Get()] = {id, clip.Shared()};
    return id;
}

void AudioDevice::DropUnused() {
    std::erase_if(buffers, [](auto& entry) {
        if (!entry.second.clip.expired()) return false;
        alDeleteBuffers(1, &entry.second.id);
        return true;
    });
}

void AudioDevice::Release(Voice& voice) {
    if (voice.id) alDeleteSources(1, &voice.id);
    if (voice.silence) alDeleteBuffers(1, &voice.silence);
    voice = {};
}

void AudioOutput::Add(AudioSource* source) { TheDevice().voices[source]; }
void AudioOutput::Remove(AudioSource* source) {
    AudioDevice& device = TheDevice();
    if (device.device) device.Release(device.voices[source]);
    device.voices.erase(source);
}

void AudioOutput::Update() {
    AudioDevice& device = TheDevice();
    if (!device.device) return;
    for (auto& [source, voice] : device.voices) Follow(*source, voice);
    device.DropUnused();
}

void AudioOutput::Follow(const AudioSource& source, Voice& voice) {
    constexpr double ahead = 0.05;  // a start that is this near is handed over, exact to the sample
    bool due = source.IsPlaying() && source.Played() > -ahead;
    if (!due || voice.plays != source.plays_) {
        if (voice.id) TheDevice().Release(voice);
        if (!due) return;
        Start(source, voice);
    }
    AudioMixer::Snapshot master = Audio::Master().Now(), own = source.mixer_ ? source.mixer_->Now() : master;
    float volume =
        source.volume_ * master.volume * (source.mixer_ && source.mixer_ != &Audio::Master() ? own.volume : 1);
    alSourcef(voice.id, AL_GAIN, std::clamp(volume, 0.0f, 1.0f));
    alSourcef(voice.id, AL_PITCH, source.pitch_);
    alSourcei(voice.id, AL_SOURCE_RELATIVE, !source.placed_);
    glm::vec3 place = source.placed_ ? source.place_ : glm::vec3(0);
    alSource3f(voice.id, AL_POSITION, place.x, place.y, place.z);
    float muffle = std::max(master.muffle, own.muffle);
    if (AudioDevice& device = TheDevice(); device.filter && muffle != voice.muffle) {
        device.filterFloat(device.filter, AL_LOWPASS_GAINHF, 1 - 0.95f * muffle);
        alSourcei(voice.id, AL_DIRECT_FILTER, muffle > 0 ? ALint(device.filter) : AL_FILTER_NULL);
        voice.muffle = muffle;
    }
}

void AudioOutput::Start(const AudioSource& source, Voice& voice) {
    const AudioClip& clip = *source.clip_;
    alGenSources(1, &voice.id);
    voice.plays = source.plays_;
    ALuint buffer = TheDevice().BufferOf(source.clip_);
    double played = source.Played();
    if (played < 0 && !source.loop_) {
        std::vector<std::int16_t> rest(std::size_t(-played * clip.rate * source.pitch_) * std::size_t(clip.channels));
        voice.silence = MakeBuffer(clip.channels, clip.rate, rest);
        ALuint both[] = {voice.silence, buffer};
        alSourceQueueBuffers(voice.id, 2, both);
    } else {
        alSourcei(voice.id, AL_BUFFER, ALint(buffer));
        alSourcei(voice.id, AL_LOOPING, source.loop_);
        alSourcef(voice.id, AL_SEC_OFFSET, float(source.Position()));
    }
    alSourcePlay(voice.id);
}

bool Audio::Open() {
    static const bool resets = (OnReset(Close), true);
    (void)resets;
    if (TheDevice().device) return true;
    if (!TheDevice().Open()) {
        Log::Info("Audio", "no sound card: the game is silent");
        return false;
    }
    Loop::AddLast(AudioDevice::Frame);
    return true;
}
void Audio::Close() { TheDevice().Close(); }
double Audio::Clock() { return Time::Unscaled(); }
AudioMixer& Audio::Master() { return TheMixers().master; }
AudioMixer& Audio::Music() { return TheMixers().music; }
AudioMixer& Audio::Effects() { return TheMixers().effects; }
AudioMixer& Audio::Voice() { return TheMixers().voice; }
void Audio::SetListener(glm::vec3 place, glm::vec3 forward, glm::vec3 up) {
    if (!TheDevice().device) return;
    alListener3f(AL_POSITION, place.x, place.y, place.z);
    float axes[] = {forward.x, forward.y, forward.z, up.x, up.y, up.z};
    alListenerfv(AL_ORIENTATION, axes);
}

}  // namespace engine
