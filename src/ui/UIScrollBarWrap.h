#pragma once
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIView.h"

// The scrollbar of a `UIGridWrap`. It fades out if everything is visible.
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

// A thin bar under a row of cards that shows which part of the row is visible.
class ScrollMark : public UIScrollBarWrap {
public:
    void Update() override;
};
