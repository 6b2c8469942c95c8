// Plays a fight and records its sound, for measuring it:
//   fightsound OUT.wav [ROBOT ROBOT [ARENA [SEED [SECONDS [ONLY]]]]]
// ONLY is music, voice, crowd or blows, and mutes everything else in the same fight. Prints what the commentators say.
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "engine/audio/Audio.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/audio/AudioManager.h"
#include "fight/match/FightHands.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharacterDetails.h"

namespace {

HeadlessFight::Team Robot(const std::string& name) {
    auto robot = HeadlessFight::Robot();
    robot->m_prefabName = robot->m_soundAssetName = ToLower(name);
    robot->m_eNames = ParseEnum(name, robot->m_eNames);
    return {robot};
}

void Write(const std::string& path, const std::vector<float>& samples) {
    std::string wav("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\x01\0\x02\0", 24);
    auto number = [&](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) wav += char(value >> (8 * i));
    };
    number(44100, 4), number(44100 * 4, 4), number(4, 2), number(16, 2);
    wav += "data";
    number(std::uint32_t(samples.size()) * 2, 4);
    for (float sample : samples) number(std::uint32_t(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)), 2);
    if (auto written = Files::WriteWhole(path, wav); !written) std::puts(written.Error().c_str());
}

void SilenceOthers(const std::string& only) {
    AudioManager& audio = *AudioManager::Instance();
    audio.SetVolumeMusic(only == "music" ? 1 : 0);
    audio.SetVolumeCommentary(only == "voice" ? 1 : 0);
    audio.SetVolumeSFX(only == "blows" ? 1 : 0);
    for (eAudioSource crowd : {eAudioSource::CROWD, eAudioSource::AMBIENT})
        audio.GetAudioSource(crowd)->SetVolume(only == "crowd" ? 1 : 0);
}

// Prints the usual and the high volume of the recording, measured in windows of 0.4 s without the silent ones.
void PrintLevels(const std::vector<float>& samples) {
    std::vector<double> levels;
    float peak = 0;
    std::size_t beyond = 0, window = 35280;
    for (std::size_t start = 0; start + window <= samples.size(); start += window) {
        double power = 0;
        for (std::size_t i = start; i < start + window; ++i) {
            power += double(samples[i]) * samples[i];
            peak = std::max(peak, std::abs(samples[i]));
            beyond += std::abs(samples[i]) > 1;
        }
        if (double level = 10 * std::log10(power / double(window) + 1e-12); level > -60) levels.push_back(level);
    }
    std::ranges::sort(levels);
    if (levels.empty()) return;
    std::printf("%.0f s, mostly %.1f dB, loud %.1f dB, peak %.3f, %zu samples beyond the edge\n",
                double(samples.size()) / 88200, levels[levels.size() / 2], levels[levels.size() * 95 / 100],
                double(peak), beyond);
}

void PrintLine(double seconds) {
    static const AudioClip* last = nullptr;
    for (auto& voice : {AudioManager::Instance()->VOICE_COMMENTARY_1, AudioManager::Instance()->VOICE_COMMENTARY_2})
        if (voice->IsPlaying() && voice->Clip().Get() != last) {
            last = voice->Clip().Get();
            std::printf("%6.1f  %s\n", seconds, last->name.c_str());
        }
}

}  // namespace

int main(int count, char** arguments) {
    auto argument = [&](int index, const char* standard) {
        return std::string(count > index ? arguments[index] : standard);
    };
    std::string file = argument(1, "fight.wav"), only = argument(7, "");
    if (!Audio::OpenOffline()) return std::puts("no mixer"), 1;
    AudioManager::Create();
    Random::Game.Seed(unsigned(ParseInt(argument(5, "1"), 1)));
    Random::Show.Seed(7);
    FightSetup setup;
    setup.arena = ParseEnum(argument(4, "STADIUM"), eArenaType::STADIUM);
    float seconds = ParseFloat(argument(6, "120"), 120);
    std::vector<float> all;
    {
        HeadlessFight fight(Robot(argument(2, "Gravecaller")), Robot(argument(3, "Tavro")), setup,
                            FightHands::Human(3, 0.6f));
        bool goesOn = true;
        for (float after = 0; after < 8 && all.size() < std::size_t(seconds) * 88200;
             after += goesOn ? 0 : Time::FrameSeconds) {
            if (!only.empty()) SilenceOthers(only);
            if (goesOn) goesOn = fight.Step();
            else engine::Frame();
            for (float sample : Audio::Heard()) all.push_back(sample);
            PrintLine(double(all.size()) / 88200);
        }
    }
    Write(file, all);
    PrintLevels(all);
    engine::Reset();
    return 0;
}
