#pragma once
#include "core/OneARun.h"

// The settings for sound, text size and shaking are kept elsewhere, but `Load` applies them too.
class GameSettingsData : public OneARun<GameSettingsData> {
public:
    bool IsBatterySaverOn = false;  // draws only 30 frames a second
    int GraphicsLevel = -1;         // -1 lets the machine decide
    float ResoultionFactor = -1;    // part of the window's resolution to draw with; -1 lets the machine decide

    void Load();
    void Save();
    void ResetData();

private:
    // The default for the battery saver when the settings were read, because it depends on the power supply.
    bool isSaverUsual = false;
};
