#pragma once
#include <array>
#include <string>

#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

// Effects on a camera's picture.
struct PostProcessSettings {
    bool m_bBloom = false;
    float m_fBloomThreshold = 1, m_fBloomIntensity = 1;
    int m_iBloomIterations = 1;  // 0: no bloom
    float m_fBloomBlurSize = 0.5f;
    bool m_bHQBloom = false;
    std::array<float, 4> m_fBloomIntensities{1, 1, 1, 1}, m_fBloomBlurSizes{1, 1, 1, 1};
    bool m_bLensFlares = false;
    float m_fLensFlareSize = 1;
    int m_iLensFlareInterations = 1;
    bool m_bLensDirt = false;
    std::string m_LensDirtPath;
    float m_fLensDirtMultiplier = 1;
    float m_fExposure = 2, m_fBrightness = 1, m_fContrast = 1, m_fSaturation = 1;
    std::string m_LUTPath;
    float m_fColorGradingMult = 0;
    bool m_bDOF = false;
    float m_fApature = 1;
    bool m_bSmartBlur = true, m_bGodRays = false;
    float m_fGodRaysExposure = 0.5f, m_fWeight = 1.2f;
    FIELDS(m_bBloom, m_fBloomThreshold, m_fBloomIntensity, m_iBloomIterations, m_fBloomBlurSize, m_bHQBloom,
           m_fBloomIntensities, m_fBloomBlurSizes, m_bLensFlares, m_fLensFlareSize, m_iLensFlareInterations,
           m_bLensDirt, m_LensDirtPath, m_fLensDirtMultiplier, m_fExposure, m_fBrightness, m_fContrast, m_fSaturation,
           m_LUTPath, m_fColorGradingMult, m_bDOF, m_fApature, m_bSmartBlur, m_bGodRays, m_fGodRaysExposure, m_fWeight)
};

// Applies effects to the picture of the camera on the same object. They come on top of the scene's look.
class PostProcessingScriptable : public Component {
public:
    static constexpr const char* NormalPath = "PostProcessSettings/PostProcessSettings";
    static constexpr const char* SpecialPath = "PostProcessSettings/PostProcessSettings_Special";
    static constexpr const char* GrayPath = "PostProcessSettings/PostProcessSettings_Gray";

    std::string m_PPSettingsPath;  // empty: keeps m_PPSettings
    Ptr<const PostProcessSettings> m_PPSettings;

    void RefreshAssets();  // call this after the path has changed; without the file, the component switches itself off
    void Refresh();
    void TakeScene();  // call this after the scene has changed its look

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

private:
    friend class PostProcessingRegistry;
    struct Look {
        float exposure = 1, saturation = 1, bloom = 0.6f, contrast = 1, glowFrom = 0.85f;
    };
    Look scene_, shown_;  // the picture before this component, and with it
    bool m_bIsRegistered = false, isApplied_ = false;
};

// Switches all PostProcessingScriptable components on or off together.
class PostProcessingRegistry {
public:
    static void Register(PostProcessingScriptable* pp);
    static void Unregister(PostProcessingScriptable* pp);
    static void EnableAllPPs() { SetAll(true); }
    static void DisableAllPPs() { SetAll(false); }
    static std::size_t Count();

private:
    static void SetAll(bool enabled);
};
