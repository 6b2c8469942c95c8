#pragma once
#include <cstdint>
#include <cstdio>
#include <map>
#include <string>
#include <vector>

#include "Music.h"
#include "Signal.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "fight/audio/AudioGroup.h"
#include "ui/events/FightSoundEvents.h"

// Writes the sounds: packed files below content/14_AudioAssets, and groups that say how each key is played.
namespace sounds {

using Names = std::vector<std::string>;
using Roles = std::vector<eAudioSource>;
using Role = eAudioSource;

inline const std::string Folder = "14_AudioAssets/";

inline std::string Place(const std::string& name) { return Files::ContentFolder() + "/" + Folder + name; }
inline std::string Scratch() { return Files::CacheFolder() + "/makesounds"; }

// Removes a random number and the checksum from each page of an Ogg file. These differ between two files of the same
// sound.
inline std::string WithoutNumbers(std::string file) {
    for (std::size_t page = 0; (page = file.find("OggS", page)) != file.npos; page += 4)
        for (std::size_t at : {14, 15, 16, 17, 22, 23, 24, 25})
            if (page + at < file.size()) file[page + at] = 0;
    return file;
}

inline void PackFile(const std::string& name, const Sound& left, const Sound* right, int rate, double quality) {
    std::string wav("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\x01\0", 22);
    auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) wav += char(value >> (8 * i));
    };
    std::uint32_t channels = right ? 2 : 1, hertz = std::uint32_t(Rate);
    number(channels, 2), number(hertz, 4), number(hertz * channels * 2, 4), number(channels * 2, 2), number(16, 2);
    wav += "data";
    number(std::uint32_t(left.size()) * channels * 2, 4);
    for (std::size_t i = 0; i < left.size(); ++i)
        for (const Sound* channel : {&left, right})
            if (channel) number(std::uint32_t(std::lround(std::clamp((*channel)[i], -1.0f, 1.0f) * 32767)), 2);
    (void)Files::WriteWhole(Scratch() + ".wav", wav);
    std::string packed = Scratch() + ".ogg", file = Place(name) + ".ogg";
    std::string command = "sox -R -D '" + Scratch() + ".wav' -C " + std::to_string(quality) + " '" + packed +
                          "' rate " + std::to_string(rate);
    if (std::system(command.c_str()) != 0) {
        std::fprintf(stderr, "%s can't be packed and stays as it was; is sox installed?\n", name.c_str());
        std::exit(1);
    }
    std::string now = Files::Read(packed).Or(""), before = Files::Exists(file) ? Files::Read(file).Or("") : "";
    if (WithoutNumbers(now) != WithoutNumbers(before)) (void)Files::WriteWhole(file, now);
}
inline std::string Save(const std::string& name, const Sound& sound, int rate = 44100) {
    PackFile(name, sound, nullptr, rate, rate < 44100 ? 0 : 1);
    return Folder + name;
}
inline std::string Save(const std::string& name, const Stereo& mix, double quality = 2) {
    PackFile(name, mix.left, &mix.right, 44100, quality);
    return Folder + name;
}

template <class F>
Names Takes(const std::string& name, int count, F make, int rate = 44100) {
    Names names;
    for (int take = 1; take <= count; ++take) {
        std::string file = name + (count > 1 ? "_" + std::to_string(take) : "");
        Dice dice(file);
        names.push_back(Save(file, make(dice), rate));
    }
    return names;
}

inline std::map<std::string, AudioManagerGroup> assets;

inline void Group(const std::string& asset, const Roles& roles, const std::string& key, const Names& clips,
                  float volume = 1, float pitchRange = 0, bool randomize = false, float overrides = 0) {
    for (Role role : roles) {
        auto& sources = assets[asset].Sources;
        auto source = std::ranges::find(sources, std::string(NameOf(role)), &AudioSourceGroup::Source);
        if (source == sources.end()) source = sources.insert(source, AudioSourceGroup(role));
        AudioGroup group(key);
        group.volume = volume;
        group.pitch = {1 - pitchRange, 1 + pitchRange};
        for (const std::string& clip : clips) group.clips.emplace_back(clip);
        group.randomize = randomize;
        group.overrideProbability = overrides;
        source->Groups.push_back(std::move(group));
    }
}
inline std::string Print(const AudioGroup& group) {
    std::string line = fmt::format("{{\"groupID\": \"{}\"", group.groupID);
    if (group.volume != 1) line += fmt::format(", \"volume\": {:.4g}", group.volume);
    if (group.pitch.x != group.pitch.y)
        line += fmt::format(", \"pitch\": [{:.4g}, {:.4g}]", group.pitch.x, group.pitch.y);
    if (group.randomize) line += ", \"randomize\": true";
    if (group.overrideProbability > 0) line += fmt::format(", \"overrideProbability\": {}", group.overrideProbability);
    line += ", \"clips\": [";
    for (std::size_t i = 0; i < group.clips.size(); ++i) line += (i ? ", " : "") + PrintJson(group.clips[i]);
    return line + "]}";
}
inline void WriteGroups() {
    for (auto& [name, asset] : assets) {
        std::string text = "{\"Sources\": [";
        for (const AudioSourceGroup& source : asset.Sources) {
            text += (&source == &asset.Sources.front() ? "\n" : ",\n") +
                    fmt::format("  {{\"Source\": \"{}\", \"Groups\": [", source.Source);
            for (const AudioGroup& group : source.Groups)
                text += (&group == &source.Groups.front() ? "\n    " : ",\n    ") + Print(group);
            text += "\n  ]}";
        }
        (void)Files::WriteWhole(Place(name) + ".json", text + "\n]}\n");
    }
}

}  // namespace sounds
