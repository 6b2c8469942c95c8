#include "fight/view/CustomPP.h"

#include "engine/base/Random.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Time.h"

void CustomPP::Start() {
    Renderer::Look().saturation = SceneSaturation;
    Renderer::Look().bloom = intensity;
}

void CustomPP::Disabled() { Renderer::Look().split = 0; }

void CustomPP::Distort(float a_fAmount, float a_fDuration) {
    m_fDistortTime = a_fDuration;
    m_fDistortAmt = a_fAmount / 100;
    m_fSubAmt = m_fDistortAmt / a_fDuration;
    RestartRoutine("ProcessDistortation", ProcessDistortation());
}

Routine CustomPP::ProcessDistortation() {
    constexpr float whole = 0.05f;  // an amount that fills the picture's range
    while (m_fDistortTime > 0) {
        m_fDistortTime -= Time::Delta();
        m_vAbbAmt.x = Random::Show.Range(-m_fDistortAmt, m_fDistortAmt);
        m_vAbbAmt.y = Random::Show.Range(-m_fDistortAmt, m_fDistortAmt);
        m_fDistortAmt = std::max(m_fDistortAmt - m_fSubAmt * Time::Delta(), 0.0f);
        Renderer::Look().split = std::abs(m_vAbbAmt.x) / whole;
        co_await NextFrame();
    }
    Renderer::Look().split = 0;
}
