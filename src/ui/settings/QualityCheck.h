#pragma once
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class QualityCheck {
public:
    static Event<> OnQualityChanged;

    static void Init(int& level, float& resolution);  // sets a value of -1 to what suits this machine
    static bool IsBatterySaverOnDefault();            // true on slow machines that run on a battery

    static int m_GraphicsDefaultLevel;      // the quality level that suits this machine
    static float ResolutionDefaultLevel();  // for the current quality level
};

// A lamp that casts no shadows at `Renderer::Quality::Low`.
class ShadowSettings : public Component {
public:
    void SetShadowSettings();

    void Enabled() override;
    void Disabled() override { QualityCheck::OnQualityChanged.RemoveAll(this); }
    void Start() override { SetShadowSettings(); }
};

// Hides a decoration if the quality level is too low.
class LowEndDisable : public Component {
public:
    explicit LowEndDisable(int quality = 4) : minQuality(quality) {}
    const int minQuality;

    void Created() override;
};
