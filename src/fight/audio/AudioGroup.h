#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Fields.h"
#include "engine/base/JsonForward.h"

enum class eAudioSource : int;

// A clip of an AudioGroup. It is loaded on first use.
class AudioGroupClip {
public:
    AudioGroupClip() = default;
    explicit AudioGroupClip(std::string path) : path_(std::move(path)) {}
    AudioGroupClip(Ptr<const AudioClip> clip) : clip_(std::move(clip)) {}
    Ptr<const AudioClip> Load() const;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void WriteTo(engine::JsonWriter& writer) const;

private:
    std::string path_;
    Ptr<const AudioClip> clip_;  // used instead of the path, if it is set
};

// A sound with a key: one or more clips that mean the same, and how they are played.
struct AudioGroup {
    std::string groupID;
    float volume = 1;
    glm::vec2 pitch{1, 1};  // the lowest and the highest; a random value between them is used
    std::vector<AudioGroupClip> clips;
    // For spoken lines and music. True: the order is random, if there are four clips or more. False: the clips take
    // turns.
    bool randomize = false;
    // For spoken lines: the chance in percent to interrupt another line; 0: the caller decides.
    float overrideProbability = 0;
    FIELDS(groupID, volume, pitch, clips, randomize, overrideProbability)

    AudioGroup() = default;
    explicit AudioGroup(std::string id) : groupID(std::move(id)) {}
    static AudioGroup Default() { return AudioGroup(); }

    float GetPitch() const;
    Ptr<const AudioClip> GetClip() const;  // any clip of the group; null if it has none
    Ptr<const AudioClip> GetClipAtIndex(int index) const;
};

struct AudioSourceGroup {
    std::string Source;  // the name of an eAudioSource
    std::vector<AudioGroup> Groups;
    FIELDS(Source, Groups)

    AudioSourceGroup() = default;
    explicit AudioSourceGroup(eAudioSource source);
};

// The content of a file below "14_AudioAssets/".
struct AudioManagerGroup {
    std::vector<AudioSourceGroup> Sources;
    FIELDS(Sources)
    void Initialize() { Sources.clear(); }
};
