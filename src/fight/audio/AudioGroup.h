#pragma once
#include <glm/vec2.hpp>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Fields.h"

enum class eAudioSource : int;

namespace engine {
struct JsonNode;
class JsonReader;
class JsonWriter;
}  // namespace engine

// One clip of a group. In the file it is a path; the clip itself is loaded when it is first wanted.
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
    Ptr<const AudioClip> clip_;  // in place of the path
};

// A sound by its key: some clips that mean the same, and how they are played.
struct AudioGroup {
    std::string groupID;
    float volume = 1;
    glm::vec2 pitch{1, 1};  // the lowest and the highest
    std::vector<AudioGroupClip> clips;
    bool randomize = false;         // lines and music: in random order, none twice in a row; else in turn
    float overrideProbability = 0;  // lines: the chance in percent to cut in on another
    FIELDS(groupID, volume, pitch, clips, randomize, overrideProbability)

    AudioGroup() = default;
    explicit AudioGroup(std::string id) : groupID(std::move(id)) {}
    static AudioGroup Default() { return AudioGroup(); }  // for a key that nobody loaded

    float GetPitch() const;
    Ptr<const AudioClip> GetClip() const;  // any of them; none when it has none
    Ptr<const AudioClip> GetClipAtIndex(int index) const;
};

// The groups of one role, in a file or as the answer to a search.
struct AudioSourceGroup {
    std::string Source;  // the name of an eAudioSource
    std::vector<AudioGroup> Groups;
    FIELDS(Source, Groups)

    AudioSourceGroup() = default;
    explicit AudioSourceGroup(eAudioSource source);
};

// What a file below "14_AudioAssets/" holds.
struct AudioManagerGroup {
    std::vector<AudioSourceGroup> Sources;
    FIELDS(Sources)
    void Initialize() { Sources.clear(); }
};
