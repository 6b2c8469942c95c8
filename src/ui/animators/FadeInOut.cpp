#include "ui/animators/FadeInOut.h"

#include "engine/scene/Time.h"

LAYOUT_CLASS(FadeInOut);

void FadeInOut::Apply(float alpha) {
    m_falphaVal = alpha;
    if (!m_objFadeButton) m_objFadeButton = Get<UISprite>();
    // The longest time for which the cover is partly transparent, in seconds.
    constexpr float Turn = 0.03f;
    const float seen = 1 - (1 - alpha) / std::min(m_fFadeSpeed * Turn, 1.0f);
    if (m_objFadeButton) m_objFadeButton->SetAlpha(std::clamp(seen, 0.0f, 1.0f));
}

void FadeInOut::Init() {
    bIsFadeIn = bIsFadeOut = false;
    Apply(1);
}

void FadeInOut::FadeIn(float fduration_sec, ActionAfterFadeIn delegateActionAfterFadeIn) {
    m_fFadeSpeed = 1 / std::max(fduration_sec, 1e-3f);
    Apply(1);
    bIsFadeIn = true, bIsFadeOut = false;
    if (delegateActionAfterFadeIn) m_delegateActionAfterFadeIn = std::move(delegateActionAfterFadeIn);
}

void FadeInOut::FadeOut(float fduration_sec, ActionAfterFadeOut delegateActionAfterFadeOut) {
    m_fFadeSpeed = 1 / std::max(fduration_sec, 1e-3f);
    Apply(0);
    if (delegateActionAfterFadeOut) m_delegateActionAfterFadeOut = std::move(delegateActionAfterFadeOut);
    bIsFadeIn = false, bIsFadeOut = true;
}

void FadeInOut::Update() {
    if (bIsFadeIn) {
        if (m_falphaVal > 0) return Apply(m_falphaVal - m_fFadeSpeed * Time::Delta());
        Apply(0);
        bIsFadeIn = false;
        std::exchange(m_delegateActionAfterFadeIn, {})();
    } else if (bIsFadeOut) {
        if (m_falphaVal < 1) return Apply(m_falphaVal + m_fFadeSpeed * Time::Delta());
        Apply(1);
        bIsFadeOut = false;
        std::exchange(m_delegateActionAfterFadeOut, {})();
    }
}

void FadeInOut::StopFadeEffect() {
    Apply(0);
    bIsFadeIn = bIsFadeOut = false;
    std::exchange(m_delegateActionAfterFadeIn, {})();
}
