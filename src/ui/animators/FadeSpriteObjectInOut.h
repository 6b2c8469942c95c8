#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UIView.h"
#include "engine/widgets/UIWidget.h"

// Lets one widget appear (fade in), vanish (fade out) or blink. On game time.
class FadeSpriteObjectInOut : public engine::UIView {
public:
    using ActionAfterFadeIn = Callback<>;
    using ActionAfterFadeOut = Callback<>;

    void ReadColorFromSprite();
    void AssignColorToSprite();
    void SetSpriteTransparant() { Apply(0); }
    void SetSpriteOpaque() { Apply(1); }
    void SpriteFadeIn(float fduration_sec, ActionAfterFadeIn after = {});
    void SpriteFadeOut(float fduration_sec, ActionAfterFadeOut after = {});
    void Blink(float fDur);  // once every so many seconds, until stopped
    void StopBlink();

    void Start() override;
    void Update() override;

private:
    void Apply(float alpha);
    Routine BlinkCycle(float fDur);
    Color m_Color;
    float m_falphaVal = 1, m_fFadeSpeed = 1;
    bool bIsFadeIn = false, bIsFadeOut = false, bIsBlinking = false;
    ActionAfterFadeIn m_delegateActionAfterFadeIn;
    ActionAfterFadeOut m_delegateActionAfterFadeOut;
};
