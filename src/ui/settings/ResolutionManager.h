#pragma once

// Chooses the resolution of the 3D scene, relative to the window. The window keeps its size, and the user interface
// stays sharp.
class ResolutionManager {
public:
    // The last value belongs to the quality levels 0 and 1, where pixels cost the least time.
    static constexpr float xScaleFactorAndroidHighScale = 1, xScaleFactorAndroid = 0.7f, xScaleFactorAndroidNoPP = 0.8f;

    static void SetLowResolution(float& factor);  // sets a value of -1 to what suits the current quality level
    static float DefaultFor(int level);           // for this quality level
};
