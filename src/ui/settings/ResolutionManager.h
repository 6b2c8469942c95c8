#pragma once

// Chooses the resolution of the 3D scene, relative to the window. The user interface stays sharp.
class ResolutionManager {
public:
    // Factors for the resolution, by quality level: from 6 on, 2 to 5, and 0 to 1.
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.8f;

    static void SetLowResolution(float& factor);  // sets a value of -1 to what suits the current quality level
    static float DefaultFor(int level);
};
