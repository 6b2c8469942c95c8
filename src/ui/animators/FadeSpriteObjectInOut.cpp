#include "ui/animators/FadeSpriteObjectInOut.h"

#include "engine/scene/Time.h"

LAYOUT_CLASS(FadeSpriteObjectInOut);

void FadeSpriteObjectInOut::ReadColorFromSprite() {
    if (auto* widget = Get<UIWidget>()) m_Color = widget->GetColor();
}
void FadeSpriteObjectInOut::AssignColorToSprite() {
    if (auto* widget = Get<UIWidget>()) widget->SetColor(m_Color);
}

void FadeSpriteObjectInOut::Apply(float alpha) {
    m_falphaVal = alpha;
    ReadColorFromSprite();
    m_Color.a = std::clamp(alpha, 0.0f, 1.0f);
    AssignColorToSprite();
}

void FadeSpriteObjectInOut::Start() {
    if (!bIsFadeIn && !bIsFadeOut) Apply(1);
}

void FadeSpriteObjectInOut::Update() {
    if (bIsFadeIn) {
        if (m_falphaVal < 1) return Apply(m_falphaVal + m_fFadeSpeed * Time::Delta());
        Apply(1);
        bIsFadeIn = false;
        std::exchange(m_delegateActionAfterFadeIn, {})();
    } else if (bIsFadeOut) {
        if (m_falphaVal > 0) return Apply(m_falphaVal - m_fFadeSpeed * Time::Delta());
        Apply(0);
        bIsFadeOut = false;
        std::exchange(m_delegateActionAfterFadeOut, {})();
    }
}
