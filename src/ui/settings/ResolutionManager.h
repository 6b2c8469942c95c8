#pragma once

class GameSettingsData;

// With how many of the window's pixels the scene is drawn. The window keeps its size, and the screens stay sharp.
class ResolutionManager {
public:
    // The last is that of the simplest pictures, whose points cost least.
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.8f;

    static void Init(GameSettingsData* settings = nullptr);  // by the level of quality, or as the player has chosen
    static void SetLowResolution(GameSettingsData* settings = nullptr);  // none: those of the running game
    static float DefaultFor(int level);                                  // of quality

private:
    static float scaleFactor;
};
