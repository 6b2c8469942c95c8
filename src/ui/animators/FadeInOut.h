#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIView.h"

// A cover for the whole screen. Fading in makes it transparent, and fading out makes it opaque, in game time.
class FadeInOut : public engine::UIView {
public:
    using ActionAfterFadeIn = Callback<>;
    using ActionAfterFadeOut = Callback<>;

    void Init();  // starts opaque
    void SetBlack() { Apply(1); }
    void FadeIn(float fduration_sec, ActionAfterFadeIn delegateActionAfterFadeIn = {});
    void FadeOut(float fduration_sec, ActionAfterFadeOut delegateActionAfterFadeOut = {});
    void StopFadeEffect();  // clears the cover at once and calls the callback of the fade-in

    void Update() override;

private:
    void Apply(float alpha);
    Ref<UISprite> m_objFadeButton;
    float m_falphaVal = 1, m_fFadeSpeed = 1;
    bool bIsFadeIn = false, bIsFadeOut = false;
    ActionAfterFadeIn m_delegateActionAfterFadeIn;
    ActionAfterFadeOut m_delegateActionAfterFadeOut;
};
