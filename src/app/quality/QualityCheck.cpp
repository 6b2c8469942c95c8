#include "app/quality/QualityCheck.h"

#include "app/GameSettingsData.h"
#include "app/quality/QualityLevel.h"
#include "app/quality/ResolutionManager.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"

Event<> QualityCheck::OnQualityChanged;
int QualityCheck::m_GraphicsDefaultLevel = 6;

void QualityCheck::Init(GameSettingsData* settings) {
    if (!settings) settings = GameSettingsData::Instance.Get();
    QualityLevel::Initialize();
    m_GraphicsDefaultLevel = QualityLevel::m_iQualityLevel;
    if (settings && settings->GraphicsLevel == -1) settings->GraphicsLevel = QualityLevel::m_iQualityLevel;
    else if (settings) {
        QualityLevel::m_iQualityLevel = settings->GraphicsLevel;
        QualityLevel::AdjustQualitySettings();
    }
    using Quality = engine::Renderer::Quality;
    int detail = QualityLevel::m_iShaderLODLevel;
    engine::Renderer::SetQuality(detail >= 500 ? Quality::High : detail >= 300 ? Quality::Middle : Quality::Low);
    ResolutionManager::SetLowResolution(settings);
    OnQualityChanged();
}

bool QualityCheck::IsBatterySaverOnDefault() { return m_GraphicsDefaultLevel < 4 && Window::IsOnBattery(); }
float QualityCheck::ResolutionDefaultLevel() { return ResolutionManager::DefaultFor(QualityLevel::m_iQualityLevel); }

void ShadowSettings::Enabled() { QualityCheck::OnQualityChanged.Add(this, &ShadowSettings::SetShadowSettings); }
void ShadowSettings::SetShadowSettings() {
    if (auto* light = Get<engine::Light>()) light->shadows = QualityLevel::m_iShaderLODLevel > 499;
}

void LowEndDisable::Created() {
    if (QualityLevel::m_iQualityLevel < minQuality) Object().SetActive(false);
}
