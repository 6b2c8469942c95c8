#include "ui/settings/ResolutionManager.h"

#include "engine/render/Renderer.h"
#include "ui/settings/QualityLevel.h"

float ResolutionManager::DefaultFor(int level) {
    return level > 5 ? xScaleFactorAndroidHighScale : level > 1 ? xScaleFactorAndroid : xScaleFactorAndroidNoPP;
}
void ResolutionManager::SetLowResolution(float& factor) {
    if (factor == -1) factor = DefaultFor(QualityLevel::m_iQualityLevel);
    engine::Renderer::SetScale(factor);
}
