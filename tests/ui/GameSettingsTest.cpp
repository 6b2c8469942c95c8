#include "Test.h"
#include "engine/input/Feedback.h"
#include "engine/resources/Settings.h"
#include "ui/UISounds.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityCheck.h"
#include "ui/settings/QualityLevel.h"

namespace {

TEST(GameSettings, ThePlayersSettingsAreSaved) {
    GameSettingsData first;
    first.Load();
    int own = first.GraphicsLevel;
    EXPECT_EQ(own, QualityCheck::m_GraphicsDefaultLevel);
    first.Save();
    // The default level isn't stored, because another machine may have a better one.
    EXPECT_FALSE(Settings::Has("graphicsLevel"));
    first.GraphicsLevel = 2, first.ResoultionFactor = 0.5f, first.IsBatterySaverOn = !first.IsBatterySaverOn;
    AudioSwitches::Mute(AudioSwitches::Kind::Music, true);
    first.Save();

    GameSettingsData next;
    next.Load();
    EXPECT_EQ(next.GraphicsLevel, 2);
    EXPECT_EQ(QualityLevel::m_iQualityLevel, 2);
    EXPECT_EQ(next.ResoultionFactor, 0.5f);
    EXPECT_EQ(next.IsBatterySaverOn, first.IsBatterySaverOn);
    EXPECT_TRUE(AudioSwitches::IsMuted(AudioSwitches::Kind::Music));
    // A chosen resolution must stay, even if it is the default of another quality level.
    for (float usual : {0.6f, 0.7f, 0.8f, 0.9f, 1.0f}) {
        next.ResoultionFactor = usual, next.Save(), next.Load();
        EXPECT_EQ(next.ResoultionFactor, usual);
    }
    QualityCheck::m_GraphicsDefaultLevel = 2, next.Save();
    EXPECT_EQ(Settings::GetInt("graphicsLevel"), 2) << "a chosen level must stay stored even if it equals the default";
    next.ResetData();
    EXPECT_FALSE(AudioSwitches::IsMuted(AudioSwitches::Kind::Music));
    EXPECT_NE(next.GraphicsLevel, 2);
    Settings::SetInt("muteSFX", 2);
    EXPECT_FALSE(AudioSwitches::IsMuted(AudioSwitches::Kind::Effects));
}

TEST(GameSettings, IfShakingIsSwitchedOffNoGamepadVibrates) {
    struct : engine::Tracked {
    } listener;
    int pulses = 0;
    Feedback::OnPulse.Add(&listener, [&](float, float) { ++pulses; });
    GameSettingsData settings;
    settings.Load();
    Feedback::Trigger(Feedback::Type::ImpactHeavy);
    EXPECT_EQ(pulses, 1);
    Feedback::SetOn(false), settings.Save();
    Feedback::SetOn(true), settings.Load();
    Feedback::Trigger(Feedback::Type::ImpactHeavy);
    EXPECT_EQ(pulses, 1);
    settings.ResetData();
    EXPECT_TRUE(Feedback::IsOn());
}

TEST(GameSettings, TheQualityLevelDependsOnTheChipTheMemoryAndTheScreen) {
    struct Case {
        const char* chip;
        int memory, height, level;
    };
    for (Case c : {Case{"Adreno (TM) 640", 4000, 1080, 6},
                   {"Adreno (TM) 506", 4000, 1080, 3},
                   {"Adreno (TM) 650", 4000, 1080, 6},
                   {"Mali-G76", 4000, 1080, 6},
                   {"Mali-G76", 1800, 1080, 0},
                   {"Mali-T720", 4000, 1080, 0},
                   {"PowerVR SGX 544", 4000, 1080, 0},
                   {"PowerVR Rogue GE8320", 4000, 1080, 0},
                   {"NVIDIA Tegra 4", 2000, 1080, 5},
                   {"Mesa Intel(R) HD Graphics 620", 8000, 1080, 3},
                   {"Adreno (TM) 640", 4000, 680, 0},
                   {"Mali-G72", 4000, 680, 6},
                   {"llvmpipe (LLVM 15.0.6)", 16000, 1080, 0},
                   {"a desktop's graphics card", 16000, 1440, 6}}) {
        QualityLevel::Initialize({c.chip, c.memory, c.height});
        EXPECT_EQ(QualityLevel::m_iQualityLevel, c.level) << c.chip << " " << c.memory << " " << c.height;
    }
}

}  // namespace
