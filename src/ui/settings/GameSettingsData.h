#pragma once
#include "core/OneARun.h"

// What the player has set on this machine. Sound and the size of letters live where they are used; Load brings them
// there.
class GameSettingsData : public OneARun<GameSettingsData> {
public:
    bool IsBatterySaverOn = false;  // fights draw 30 pictures a second instead of 60
    int GraphicsLevel = -1;         // -1: as the machine can
    float ResoultionFactor = -1;    // share of the window's pixels that is drawn; -1: as the machine can

    void Load();
    void Save();
    void ResetData();  // as on the first day

private:
    bool isSaverUsual = false;  // as the machine had power when they were read: that comes and goes
};
