#include "fight/view/PostProcessingScriptable.h"

#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/resources/RecordAsset.h"
#include "ui/settings/QualityCheck.h"
#include "ui/settings/QualityLevel.h"

RECORD_ASSET(PostProcessSettings)

namespace {

constexpr int LeastQuality = 4;  // at lower quality levels, the effects are off

std::vector<PostProcessingScriptable*>& All() {
    // Never destroyed, because components may outlive static objects.
    static auto* all = new std::vector<PostProcessingScriptable*>;
    return *all;
}

void FollowQuality() {
    if (QualityLevel::m_iQualityLevel < LeastQuality) PostProcessingRegistry::DisableAllPPs();
    else PostProcessingRegistry::EnableAllPPs();
}
const bool follows = (QualityCheck::OnQualityChanged.Add(FollowQuality), true);

}  // namespace

void PostProcessingRegistry::Register(PostProcessingScriptable* pp) {
    if (std::exchange(pp->m_bIsRegistered, true)) return;
    All().push_back(pp);
}
void PostProcessingRegistry::Unregister(PostProcessingScriptable* pp) {
    pp->m_bIsRegistered = false;
    std::erase(All(), pp);
}
void PostProcessingRegistry::SetAll(bool enabled) {
    for (auto* pp : std::vector(All())) pp->SetEnabled(enabled);
}
std::size_t PostProcessingRegistry::Count() { return All().size(); }

void PostProcessingScriptable::Enabled() {
    PostProcessingRegistry::Register(this);
    isApplied_ = true;
    TakeScene();
    if (QualityLevel::m_iQualityLevel < LeastQuality) return SetEnabled(false);
    RefreshAssets();
}

void PostProcessingScriptable::TakeScene() {
    if (!isApplied_) return;
    const engine::SceneLook& look = Renderer::Look();
    scene_ = shown_ = {look.exposure, look.saturation, look.bloom, look.contrast, look.glowFrom};
    Refresh();
}

void PostProcessingScriptable::Disabled() {
    if (!std::exchange(isApplied_, false)) return;
    engine::SceneLook& look = Renderer::Look();
    auto undo = [](float& now, float own, float before) {  // keeps a value that has been changed since
        if (now == own) now = before;
    };
    undo(look.exposure, shown_.exposure, scene_.exposure), undo(look.saturation, shown_.saturation, scene_.saturation);
    undo(look.bloom, shown_.bloom, scene_.bloom), undo(look.contrast, shown_.contrast, scene_.contrast);
    undo(look.glowFrom, shown_.glowFrom, scene_.glowFrom);
    const engine::SceneLook plain;
    look.flares = plain.flares, look.aperture = plain.aperture, look.hasFineFocus = true, look.glows = plain.glows;
    look.glowWidths = plain.glowWidths;
    look.rays = look.dirtPart = look.tablePart = 0, look.dirt = look.table = nullptr;
}

void PostProcessingScriptable::Destroyed() { PostProcessingRegistry::Unregister(this); }

void PostProcessingScriptable::RefreshAssets() {
    if (!m_PPSettingsPath.empty()) {
        m_PPSettings = Resources::Load<PostProcessSettings>(m_PPSettingsPath);
        if (!m_PPSettings) return SetEnabled(false);
    }
    Refresh();
}

// An exposure of 2 in the settings changes nothing.
void PostProcessingScriptable::Refresh() {
    if (!m_PPSettings) return;
    const PostProcessSettings& s = *m_PPSettings;
    engine::SceneLook& look = Renderer::Look();
    look.exposure = scene_.exposure * s.m_fExposure / 2 * s.m_fBrightness;
    look.saturation = scene_.saturation * s.m_fSaturation;
    look.bloom = s.m_bBloom && s.m_iBloomIterations > 0 ? scene_.bloom * s.m_fBloomIntensity : 0;
    look.contrast = scene_.contrast * s.m_fContrast;
    look.glowFrom = scene_.glowFrom * s.m_fBloomThreshold;
    look.aperture = s.m_bDOF ? s.m_fApature : 0;
    look.hasFineFocus = s.m_bSmartBlur;
    look.flares = s.m_bLensFlares && s.m_iLensFlareInterations > 0 ? s.m_fLensFlareSize : 0;
    look.rays = s.m_bGodRays ? s.m_fGodRaysExposure * s.m_fWeight : 0;
    look.glows = s.m_bHQBloom ? s.m_fBloomIntensities : engine::SceneLook().glows;
    if (s.m_bHQBloom) look.glowWidths = s.m_fBloomBlurSizes;
    else look.glowWidths.fill(s.m_fBloomBlurSize * 2);  // 0.5 is the normal size
    // Several blurs make a glow wider, by the square root of their number.
    for (float& width : look.glowWidths) width *= std::sqrt(float(std::max(s.m_iBloomIterations, 1)));
    bool hasTable = s.m_fColorGradingMult > 0 && !s.m_LUTPath.empty();
    look.table = hasTable ? Resources::Load<engine::Texture>(s.m_LUTPath) : nullptr;
    look.tablePart = hasTable ? std::min(s.m_fColorGradingMult, 1.0f) : 0;
    bool hasDirt = s.m_bLensDirt && s.m_fLensDirtMultiplier > 0 && !s.m_LensDirtPath.empty();
    look.dirt = hasDirt ? Resources::Load<engine::Texture>(s.m_LensDirtPath) : nullptr;
    look.dirtPart = hasDirt ? s.m_fLensDirtMultiplier : 0;
    shown_ = {look.exposure, look.saturation, look.bloom, look.contrast, look.glowFrom};
}
