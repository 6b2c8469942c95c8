#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIView.h"

// A cover over the whole screen: fading in clears it, fading out closes it. On game time. Whatever else fades, blinks
// or turns does so by a tween, and the list of the makers rolls by itself (RollTableCredit).
class FadeInOut : public engine::UIView {
public:
    using ActionAfterFadeIn = Callback<>;
    using ActionAfterFadeOut = Callback<>;

    void Init();  // opaque
    void SetBlack() { Apply(1); }
    void FadeIn(float fduration_sec, ActionAfterFadeIn delegateActionAfterFadeIn = {});
    void FadeOut(float fduration_sec, ActionAfterFadeOut delegateActionAfterFadeOut = {});
    void StopFadeEffect();  // clear at once; what waited for the fade-in is called

    void Update() override;

private:
    void Apply(float alpha);
    Ref<UISprite> m_objFadeButton;
    float m_falphaVal = 1, m_fFadeSpeed = 1;
    bool bIsFadeIn = false, bIsFadeOut = false;
    ActionAfterFadeIn m_delegateActionAfterFadeIn;
    ActionAfterFadeOut m_delegateActionAfterFadeOut;
};
