#include <algorithm>
#include <cmath>

#include "Test.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/resources/Resources.h"

namespace {

Ptr<const AudioClip> Tone(double seconds) {
    return AudioClip::FromSamples("tone", 8000, std::vector<float>(std::size_t(seconds * 8000), 0.1f));
}

TEST(Audio, PitchDelayAndLoopDecideHowLongASoundPlays) {
    struct Case {
        const char* what;
        float pitch;
        bool loop;
        double delay, playsUntil;
    };
    for (Case c : {Case{"as recorded", 1, false, 0, 0.5}, Case{"twice as fast", 2, false, 0, 0.25},
                   Case{"after a delay", 1, false, 0.3, 0.8}, Case{"for ever", 1, true, 0, 1e9}}) {
        AudioSource source;
        source.SetClip(Tone(0.5));
        source.SetPitch(c.pitch);
        source.SetLoop(c.loop);
        double start = Audio::Clock();
        source.Play(c.delay);
        while (source.IsPlaying() && Audio::Clock() - start < 2) engine::Frame();
        EXPECT_NEAR(Audio::Clock() - start, std::min(c.playsUntil, 2.0), 0.02) << c.what;
    }
}

TEST(Audio, APausedSoundResumesAtTheSamePosition) {
    AudioSource source;
    source.SetClip(Tone(1));
    source.Play();
    engine::RunFrames(30);
    source.Pause();
    engine::RunFrames(120);
    EXPECT_FALSE(source.IsPlaying());
    source.Resume();
    EXPECT_NEAR(source.Position(), 0.5, 0.001);
    engine::RunFrames(29);
    EXPECT_TRUE(source.IsPlaying());
    engine::RunFrames(2);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(Audio, MixersMoveBetweenNamedSnapshots) {
    AudioMixer& mixer = Audio::Music();
    mixer.Define("Special", {0.2f, 1});
    mixer.TransitionTo("nowhere", 0);
    EXPECT_EQ(mixer.Current(), "Default");
    mixer.TransitionTo("Special", 1);
    engine::RunFrames(30);
    EXPECT_NEAR(mixer.Now().volume, 0.6, 0.001);
    mixer.TransitionTo("Default", 0);
    EXPECT_EQ(mixer.Now().volume, 1);
}

TEST(Audio, ASoundFromTheSideIsLouderOnThatSide) {
    ASSERT_TRUE(Audio::OpenOffline());
    Audio::SetListener({0, 0, -7}, {0, 0, 1}, {0, 1, 0});
    for (float x : {-5.0f, 5.0f}) {
        AudioSource source;
        source.SetClip(Tone(1));
        source.SetPlace({x, 0, 0});
        source.Play();
        (void)Audio::Heard();
        engine::RunFrames(20);
        double sides[2] = {0, 0};
        std::vector<float> heard = Audio::Heard();
        EXPECT_EQ(heard.size(), 20u * 735 * 2);
        for (std::size_t i = 0; i < heard.size(); ++i) sides[i % 2] += std::abs(heard[i]);
        EXPECT_GT(sides[x > 0], sides[x < 0] * 1.2) << x;
    }
    Audio::Close();
}

TEST(Audio, AWavFileWithTooFewSamplesIsReadAsFarAsPossible) {
    EXPECT_FALSE(AudioClip::ReadWav("RIFF"));
    std::string wav(
        "RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1f\0\0\x80\x3e\0\0\x02\0\x10\0data\xff\xff\0\0\x01\0", 46);
    auto clip = AudioClip::ReadWav(wav);  // the header claims more samples than there are
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->samples, std::vector<std::int16_t>{1});
    EXPECT_EQ(clip->rate, 8000);
}

// Some damaged files would crash the decoder, so it only gets files that are whole.
TEST(Audio, ADamagedOggFileIsSilent) {
    const std::string file = "14_AudioAssets/VO/Announcer/Pin_Init_2",
                      copy = Files::ContentFolder() + "/" + file + ".ogg";
    auto whole = Resources::Load<AudioClip>(file);
    ASSERT_TRUE(whole && whole->packed == *Files::Read(copy));
    auto isSilent = [](const AudioClip& clip) {
        return std::ranges::all_of(clip.Unpack(), [](auto sample) { return sample == 0; });
    };
    EXPECT_FALSE(isSilent(*whole));
    Random chance(1);
    for (int i = 0; i < 50; ++i) {
        AudioClip damaged = *whole;
        char& byte = damaged.packed[std::size_t(chance.Range(0, int(damaged.packed.size())))];
        byte = char(byte + 1 + chance.Range(0, 255));
        EXPECT_TRUE(isSilent(damaged)) << i;
    }
    AudioClip cut = *whole;
    cut.packed.resize(cut.packed.size() / 2);
    EXPECT_TRUE(isSilent(cut));
}

}  // namespace
