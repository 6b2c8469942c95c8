#pragma once

class GameSettingsData;

// Chooses the resolution of the 3D scene, relative to the window. The window keeps its size, and the user interface
// stays sharp.
class ResolutionManager {
public:
    // Factors for the resolution, by quality level: from 6 on, 2 to 5, and 0 to 1.
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.8f;

    static void Init(GameSettingsData* settings = nullptr);  // uses the player's setting, or else the quality level
    static void SetLowResolution(GameSettingsData* settings = nullptr);  // null means the running game's settings
    static float DefaultFor(int level);                                  // for this quality level

private:
    static float scaleFactor;
};
