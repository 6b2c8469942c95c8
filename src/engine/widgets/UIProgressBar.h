#pragma once
#include "engine/base/Event.h"
#include "engine/widgets/UISprite.h"

namespace engine {

// Shows a value from 0 to 1. After `SetSlider(true)`, the player can drag it.
class UIProgressBar : public UIWidget {
public:
    Event<float> OnChange;

    float Value() const { return value_; }
    void SetValue(float value, bool notify = true);
    void SetDirection(FillDirection direction);
    void SetParts(Ref<UISprite> foreground, Ref<UISprite> background, Ref<UIWidget> thumb = {});
    const Ref<UISprite>& Foreground() const { return foreground_; }
    const Ref<UISprite>& Background() const { return background_; }
    void SetSteps(int steps) { steps_ = steps; }  // number of possible values; 0 allows any
    float Step() const { return steps_ > 1 ? 1 / float(steps_ - 1) : 0; }
    void SetSlider(bool slider);
    void SetInset(float inset);  // distance of the foreground from the background's edge
    glm::vec2 End() const;       // where the value ends, relative to the bar's centre

    void SetSize(glm::vec2 size) override;

private:
    void Place();
    void Touched();
    float value_ = 1;
    float inset_ = 0;
    int steps_ = 0;
    FillDirection direction_ = FillDirection::LeftToRight;
    Ref<UISprite> foreground_, background_;
    Ref<UIWidget> thumb_;
};

}  // namespace engine

using engine::UIProgressBar;
