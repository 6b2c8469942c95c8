#pragma once
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIView.h"

// The bar beside a recycled list: how much of it is seen, and where, is told from outside. It fades when all is seen.
class UIScrollBarWrap : public engine::UIView {
public:
    WIDGET(UISprite, widgetForeground);
    WIDGET(UIWidget, widgetBackground, Optional);
    VALUE(engine::FillDirection, widgetFill, engine::FillDirection::TopToBottom);
    VALUE(bool, isHorizontal, false);

    float Size() const { return mSize; }
    float Value() const { return mValue; }
    void SetSize(float size);
    void SetValue(float value);
    void ForceUpdate();

    void Update() override;

private:
    bool IsInverted() const;
    void Change(float& at, float value);
    float mSize = 0, mValue = 0;
    bool mActive = true, mIsDirty = false;
};

// Under a row of cards: how much of it is seen, and where, of the scroll view that stands beside it.
class ScrollMark : public UIScrollBarWrap {
public:
    void Update() override;
};
