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

    void Start() override;
    void Update() override;

private:
    void Apply(float alpha);
    Color m_Color;
    float m_falphaVal = 1, m_fFadeSpeed = 1;
    bool bIsFadeIn = false, bIsFadeOut = false, bIsBlinking = false;
    ActionAfterFadeIn m_delegateActionAfterFadeIn;
    ActionAfterFadeOut m_delegateActionAfterFadeOut;
};
