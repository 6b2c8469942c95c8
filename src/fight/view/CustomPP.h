#pragma once
#include <glm/vec4.hpp>

#include "engine/scene/Component.h"

// A plainer finish than PostProcessingScriptable, with colours that shake apart for a moment.
class CustomPP : public Component {
public:
    float threshhold = 0.25f, intensity = 0.75f, blurSize = 1;
    int blurIterations = 1;
    float SceneSaturation = 1, fOutGamma = 1, FlareMultiplier = 2;
    glm::vec4 m_vAbbAmt{0, 0, 0, 0};

    void Distort(float a_fAmount, float a_fDuration);  // percent of the picture, seconds
    bool IsDistorting() const { return m_fDistortTime > 0; }
    float DistortAmount() const { return m_fDistortAmt; }

    void Start() override;
    void Disabled() override;

private:
    Routine ProcessDistortation();
    float m_fDistortTime = 0, m_fDistortAmt = 0, m_fSubAmt = 0;
};
