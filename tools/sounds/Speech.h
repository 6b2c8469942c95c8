#pragma once
#include <cstdlib>
#include <fstream>
#include <string>

#include "Signal.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Files.h"

namespace sounds {

struct Speaker {
    std::string voice;            // the name of the voice in espeak-ng
    int pitch = 50, speed = 175;  // in the units of espeak-ng
    double depth = 1;             // above 1: deeper and slower
    double hall = 0.3;            // reverb of the arena
    double drive = 2;             // distortion from shouting
};
inline const Speaker Announcer{"en-us+klatt2", 54, 170, 1.11, 0.14, 1.7}, Partner{"en-us+f2", 55, 165, 1.04, 0.08, 1.4};

inline Sound Speak(const std::string& text, const Speaker& speaker, const std::string& scratch) {
    (void)Files::WriteWhole(scratch + ".txt", "<speak><prosody range=\"170%\">" + text + "</prosody></speak>");
    std::string command = "espeak-ng -m -z -v " + speaker.voice + " -p " + std::to_string(speaker.pitch) + " -s " +
                          std::to_string(speaker.speed) + " -f '" + scratch + ".txt' -w '" + scratch + ".wav'";
    if (std::system(command.c_str()) != 0) return {};
    auto clip = AudioClip::ReadWav(Files::Read(scratch + ".wav").Or(""));
    if (!clip) return {};
    Sound sound(clip->samples.begin(), clip->samples.end());
    Scale(sound, 1 / 32768.0);
    return Resample(sound, clip->rate / Rate / speaker.depth);
}

inline void Trim(Sound& sound) {
    auto loud = [](float s) { return std::abs(s) > 0.004f; };
    sound.erase(std::find_if(sound.rbegin(), sound.rend(), loud).base(), sound.end());
    sound.erase(sound.begin(), std::find_if(sound.begin(), sound.end(), loud));
}

// Raises quiet syllables to the volume of loud ones.
inline void Level(Sound& sound) {
    double level = 0;
    Change(sound, [&](double s) {
        level = std::max(std::abs(s), level * 0.99985);
        return s / (level + 0.12);
    });
}

inline Sound Announce(const std::string& text, const Speaker& speaker, const std::string& scratch) {
    Sound voice = Speak(text, speaker, scratch);
    if (voice.empty()) return voice;
    Trim(voice);
    ToPeak(voice, 0.8);
    Pass(voice, Filter::High, 130);
    Sound chest = voice, presence = voice;
    Pass(chest, Filter::Band, 210, 1.2), Pass(presence, Filter::Band, 2600, 0.9);
    Add(voice, chest, 0, 0.5), Add(voice, presence, 0, 0.9);
    Level(voice);
    Drive(voice, speaker.drive);
    Pass(voice, Filter::Low, 7500);
    Sound far = voice;
    Pass(far, Filter::Low, 2600);
    Add(voice, far, 0.115, 0.2 * speaker.hall / 0.3), Add(voice, far, 0.21, 0.09 * speaker.hall / 0.3);
    voice = Room(voice, 1.1, speaker.hall, 2800, 1.3);
    Pass(voice, Filter::High, 130);
    Scale(voice, 0.16 / std::max(Power(voice), 1e-6));
    Change(voice, [](double s) { return std::tanh(s * 1.1) / 1.1; });
    FadeEnds(voice, 0, 0.5);
    Trim(voice);
    FadeEnds(voice, 0.004, 0.05);
    return voice;
}

}  // namespace sounds
