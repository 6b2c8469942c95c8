#include "ui/settings/QualityCheck.h"

#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Window.h"
#include "ui/settings/QualityLevel.h"
#include "ui/settings/ResolutionManager.h"

Event<> QualityCheck::OnQualityChanged;
int QualityCheck::m_GraphicsDefaultLevel = Number(QualityLevel::EQuality::EHighLOD_HighPP_HIGH_SCALE);

static engine::Renderer::Quality Detail() {
    using Quality = engine::Renderer::Quality;
    const int detail = QualityLevel::m_iShaderLODLevel;
    if (detail >= QualityLevel::m_iShaderHighLOD) return Quality::High;
    return detail >= QualityLevel::m_iShaderMedLOD ? Quality::Middle : Quality::Low;
}

void QualityCheck::Init(int& level, float& resolution) {
    QualityLevel::Initialize();
    m_GraphicsDefaultLevel = QualityLevel::m_iQualityLevel;
    if (level == -1) level = QualityLevel::m_iQualityLevel;
    else {
        QualityLevel::m_iQualityLevel = level;
        QualityLevel::AdjustQualitySettings();
    }
    engine::Renderer::SetQuality(Detail());
    ResolutionManager::SetLowResolution(resolution);
    OnQualityChanged();
}

bool QualityCheck::IsBatterySaverOnDefault() {
    return m_GraphicsDefaultLevel < Number(QualityLevel::EQuality::EHighLOD_LowPP) && Window::IsOnBattery();
}
float QualityCheck::ResolutionDefaultLevel() { return ResolutionManager::DefaultFor(QualityLevel::m_iQualityLevel); }

void ShadowSettings::Enabled() { QualityCheck::OnQualityChanged.Add(this, &ShadowSettings::SetShadowSettings); }
void ShadowSettings::SetShadowSettings() {
    if (auto* light = Get<engine::Light>()) light->shadows = Detail() != engine::Renderer::Quality::Low;
}

void LowEndDisable::Created() {
    if (QualityLevel::m_iQualityLevel < minQuality) Object().SetActive(false);
}
