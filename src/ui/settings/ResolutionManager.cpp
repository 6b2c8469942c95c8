#include "ui/settings/ResolutionManager.h"

#include "engine/render/Renderer.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/QualityLevel.h"

float ResolutionManager::scaleFactor = 0;

float ResolutionManager::DefaultFor(int level) {
    return level > 5 ? xScaleFactorAndroidHighScale : level > 1 ? xScaleFactorAndroid : xScaleFactorAndroidNoPP;
}
void ResolutionManager::Init(GameSettingsData* settings) {
    scaleFactor = DefaultFor(QualityLevel::m_iQualityLevel);
    if (!settings) settings = GameSettingsData::Instance.Get();
    if (!settings) return;
    float& chosen = settings->ResoultionFactor;
    if (chosen == -1) chosen = scaleFactor;
    else scaleFactor = chosen;
}
void ResolutionManager::SetLowResolution(GameSettingsData* settings) {
    Init(settings);
    engine::Renderer::SetScale(scaleFactor);
}
