#include "engine/audio/AudioOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Worker.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

namespace engine {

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
        ALuint id = 0;  // 0 while the clip is being decoded
        std::weak_ptr<const void> clip;
        double usedAt = 0;
    };
    std::unordered_map<const AudioClip*, Buffer> buffers;
    bool isOffline = false;
    bool isLost = false;  // the sound device was unplugged, and no other one has been found yet
    double nextCheck = 0;
    std::vector<float> heard;

    bool Open(ALCdevice* opened, const ALCint* settings);
    void Close();
    void ReplaceIfLost();
    void DropUnused();
    ALuint BufferOf(const Ptr<const AudioClip>& clip);
    void Fill(const AudioClip& clip, const std::vector<std::int16_t>& samples);
    void Release(Voice& voice);
    void Mix();
    static void Frame();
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

// Registers the output with the frame loop. This is needed again after each `engine::Reset`, which clears the loop.
void Begin() {
    static bool isBegun = false;
    static const bool resets = (OnReset([] { Audio::Close(), isBegun = false; }), true);
    (void)resets;
    if (!isBegun) Loop::AddLast(AudioDevice::Frame);
    isBegun = true;
}

}  // namespace

bool AudioDevice::Open(ALCdevice* opened, const ALCint* settings) {
    device = opened;
    if (!device) return false;
    context = alcCreateContext(device, settings);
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
    isOffline = false;
    heard.clear();
}

void AudioDevice::ReplaceIfLost() {
    constexpr double SecondsBetweenChecks = 1, SecondsBetweenSearches = 5;
    if (isOffline || (!device && !isLost) || Time::Wall() < nextCheck) return;
    ALCint isConnected = 0;
    if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected) {
        if (!isLost) Log::Info("Audio", "the sound device is gone");
        Close();
        isLost = !Open(alcOpenDevice(nullptr), nullptr);
        if (!isLost) Log::Info("Audio", "continues on {}", alcGetString(device, ALC_ALL_DEVICES_SPECIFIER));
    }
    nextCheck = Time::Wall() + (isLost ? SecondsBetweenSearches : SecondsBetweenChecks);
}

// Returns the clip's samples on the sound card; 0 while they are decoded on another thread.
ALuint AudioDevice::BufferOf(const Ptr<const AudioClip>& clip) {
    auto [found, isNew] = buffers.try_emplace(clip.Get());
    Buffer& buffer = found->second;
    buffer.usedAt = Time::Unscaled();
    if (!isNew && !buffer.clip.expired()) return buffer.id;
    // Frees the samples of an older clip that had the same address.
    if (buffer.id) alDeleteBuffers(1, &buffer.id);
    buffer.id = 0;
    buffer.clip = clip.Owner();
    if (clip->packed.empty() || isOffline) Fill(*clip, clip->Unpack());
    else
        Worker::Run([clip] {
            auto samples = std::make_shared<std::vector<std::int16_t>>(clip->Unpack());
            MainThread::Post([clip, samples] { TheDevice().Fill(*clip, *samples); });
        });
    return buffer.id;
}
void AudioDevice::Fill(const AudioClip& clip, const std::vector<std::int16_t>& samples) {
    auto found = buffers.find(&clip);  // missing if the sound card was closed in the meantime
    if (found != buffers.end() && !found->second.id) found->second.id = MakeBuffer(clip.channels, clip.rate, samples);
}

void AudioDevice::DropUnused() {
    std::erase_if(buffers, [](auto& entry) {
        auto& [id, clip, usedAt] = entry.second;
        auto held = clip.lock();
        bool isIdleMusic = held && id && entry.first->Length() > 10 && Time::Unscaled() - usedAt > 10;
        if (held && !isIdleMusic) return false;
        if (id) alDeleteBuffers(1, &id);
        return true;
    });
}

void AudioDevice::Release(Voice& voice) {
    if (voice.id) alDeleteSources(1, &voice.id);
    if (voice.silence) alDeleteBuffers(1, &voice.silence);
    voice = {};
}

void AudioDevice::Mix() {
    constexpr std::size_t samples = 44100 / 60;
    heard.resize(heard.size() + samples * 2);
    alcRenderSamplesSOFT(device, heard.data() + heard.size() - samples * 2, samples);
}
void AudioDevice::Frame() {
    AudioOutput::Update();
    if (TheDevice().isOffline) TheDevice().Mix();
}

void AudioOutput::Add(AudioSource* source) { TheDevice().voices[source]; }
void AudioOutput::Remove(AudioSource* source) {
    AudioDevice& device = TheDevice();
    if (device.device) device.Release(device.voices[source]);
    device.voices.erase(source);
}

void AudioOutput::Update() {
    AudioDevice& device = TheDevice();
    device.ReplaceIfLost();
    if (!device.device) return;
    for (auto& [source, voice] : device.voices) Follow(*source, voice);
    device.DropUnused();
}

void AudioOutput::Follow(const AudioSource& source, Voice& voice) {
    if (!source.clip_) return TheDevice().Release(voice);
    ALuint buffer = TheDevice().BufferOf(source.clip_);
    // Seconds. A clip that is due within this time is handed to the sound card now, which then starts it on the exact
    // sample.
    double ahead = source.loop_ ? 0 : 0.05;
    bool due = buffer && source.IsPlaying() && source.Played() >= -ahead;
    if (!due || voice.plays != source.plays_) {
        if (voice.id) TheDevice().Release(voice);
        if (!due) return;
        Start(source, voice, buffer);
    }
    AudioMixer::Snapshot master = Audio::Master().Now(), own = source.mixer_ ? source.mixer_->Now() : master;
    float volume =
        source.volume_ * master.volume * (source.mixer_ && source.mixer_ != &Audio::Master() ? own.volume : 1);
    alSourcef(voice.id, AL_GAIN, std::clamp(volume, 0.0f, 1.0f));
    alSourcef(voice.id, AL_PITCH, source.pitch_);
    alSourcei(voice.id, AL_SOURCE_RELATIVE, !source.placed_);
    glm::vec3 place = source.placed_ ? source.place_ : glm::vec3(0);
    // OpenAL uses a right-handed space, the game a left-handed one.
    alSource3f(voice.id, AL_POSITION, place.x, place.y, -place.z);
    float muffle = std::max(master.muffle, own.muffle);
    if (AudioDevice& device = TheDevice(); device.filter && muffle != voice.muffle) {
        device.filterFloat(device.filter, AL_LOWPASS_GAINHF, 1 - 0.95f * muffle);
        alSourcei(voice.id, AL_DIRECT_FILTER, muffle > 0 ? ALint(device.filter) : AL_FILTER_NULL);
        voice.muffle = muffle;
    }
}

void AudioOutput::Start(const AudioSource& source, Voice& voice, unsigned buffer) {
    const AudioClip& clip = *source.clip_;
    alGenSources(1, &voice.id);
    voice.plays = source.plays_;
    // Metres. Sounds closer than this don't get louder.
    alSourcef(voice.id, AL_REFERENCE_DISTANCE, 12);
    double played = source.Played();
    if (played < 0 && !source.loop_) {
        std::vector<std::int16_t> rest(std::size_t(-played * clip.rate * source.pitch_) * std::size_t(clip.channels));
        voice.silence = MakeBuffer(clip.channels, clip.rate, rest);
        ALuint both[] = {voice.silence, buffer};
        alSourceQueueBuffers(voice.id, 2, both);
    } else {
        alSourcei(voice.id, AL_BUFFER, ALint(buffer));
        alSourcei(voice.id, AL_LOOPING, source.loop_);
        double position = source.Position();
        // A clip that has only just begun is played from its start, so that nothing is cut off.
        if (position > Time::FrameSeconds * 2) alSourcef(voice.id, AL_SEC_OFFSET, float(position));
    }
    alSourcePlay(voice.id);
}

bool Audio::Open() {
    if (TheDevice().device) return true;
    setenv("ALSOFT_CONF", (Files::ContentFolder() + "/openal.conf").c_str(), 0);
    if (!TheDevice().Open(alcOpenDevice(nullptr), nullptr)) {
        Log::Info("Audio", "no sound card: the game is silent");
        return false;
    }
    Begin();
    return true;
}
bool Audio::OpenOffline() {
    Close();
    constexpr ALCint settings[] = {ALC_FORMAT_CHANNELS_SOFT,
                                   ALC_STEREO_SOFT,
                                   ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,
                                   ALC_FREQUENCY,
                                   44100,
                                   ALC_OUTPUT_LIMITER_SOFT,
                                   ALC_FALSE,
                                   ALC_HRTF_SOFT,
                                   ALC_FALSE,
                                   0};
    if (!TheDevice().Open(alcLoopbackOpenDeviceSOFT(nullptr), settings)) return false;
    TheDevice().isOffline = true;
    Begin();
    return true;
}
std::vector<float> Audio::Heard() { return std::exchange(TheDevice().heard, {}); }
void Audio::Prepare(const Ptr<const AudioClip>& clip) {
    if (clip && TheDevice().device) TheDevice().BufferOf(clip);
}
bool Audio::IsOpen() { return TheDevice().device; }
void Audio::Close() {
    TheDevice().Close();
    TheDevice().isLost = false;
}
double Audio::Clock() { return Time::Unscaled(); }
AudioMixer& Audio::Master() { return TheMixers().master; }
AudioMixer& Audio::Music() { return TheMixers().music; }
AudioMixer& Audio::Effects() { return TheMixers().effects; }
AudioMixer& Audio::Voice() { return TheMixers().voice; }
void Audio::SetListener(glm::vec3 place, glm::vec3 forward, glm::vec3 up) {
    if (!TheDevice().device) return;
    alListener3f(AL_POSITION, place.x, place.y, -place.z);
    float axes[] = {forward.x, forward.y, -forward.z, up.x, up.y, -up.z};
    alListenerfv(AL_ORIENTATION, axes);
}

}  // namespace engine
