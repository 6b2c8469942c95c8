#pragma once

class GameSettingsData;

// With how many of the window's pixels the scene is drawn. The window keeps its size, and the screens stay sharp.
class ResolutionManager {
public:
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.7f;

    static void Init(GameSettingsData* settings = nullptr);  // by the level of quality, or as the player has chosen
    static void SetScaleFactor(float xScale, float yScale);  // both between 0 and 1, else nothing changes
    static void SetLowResolution(GameSettingsData* settings = nullptr);  // none: those of the running game
    static void SetHighResolution();
    static float DefaultFor(int level);  // of quality
    static float ScaleFactor() { return scaleFactor; }
    static void SetScaleFactor(float factor) { scaleFactor = factor; }

private:
    static float scaleFactor, xScaleFactor, yScaleFactor;
};
