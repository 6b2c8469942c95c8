#pragma once

class GameSettingsData;

// Chooses the resolution of the 3D scene, relative to the window. The window keeps its size, and the user interface
// stays sharp.
class ResolutionManager {
public:
    // The last value belongs to the quality levels 0 and 1, where pixels cost the least time.
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.8f;

    static void Init(GameSettingsData* settings = nullptr);  // uses the player's setting, or else the quality level
    static void SetLowResolution(GameSettingsData* settings = nullptr);  // null means the running game's settings
    static float DefaultFor(int level);                                  // for this quality level

private:
    static float scaleFactor;
};
