#pragma once

// What the player has set on this machine. The sound switches live in the audio service; Load and Save carry them.
class GameSettingsData {
public:
    bool IsBatterySaverOn = false;  // fights draw 30 pictures a second instead of 60
    int GraphicsLevel = -1;         // -1: as the machine can
    float ResoultionFactor = -1;    // share of the window's pixels that is drawn; -1: as the machine can

    void Load();
    void Save();
    void ResetData();  // sound on again
};
