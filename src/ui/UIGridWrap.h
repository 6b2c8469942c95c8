#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/UIScrollBarWrap.h"

// A long scrolling grid that reuses rows that have left the window for the next data.
class UIGridWrap : public engine::UIView {
public:
    using OnInitializeRow = Callback<int /*index of the row's first child*/, int /*row of the whole list*/>;

    VALUE(engine::Arrangement, arrangement, engine::Arrangement::Horizontal);
    VALUE(engine::Pivot, pivot, engine::Pivot::TopLeft);
    VALUE(int, maxPerLine, 1);
    VALUE(float, cellWidth, 200);
    VALUE(float, cellHeight, 200);
    VALUE(bool, hideInactive, false);
    Ref<UIScrollBarWrap> scrollbar;
    Ref<UIScrollView> scrollView;  // null means the nearest one around this object

    virtual void Init(int rows, float visibleLength, OnInitializeRow callback);
    virtual void Reposition(int total, int ignoreCount);  // skips the first `ignoreCount` children
    // Lengthens the scrollbar's range for a second grid behind this one, which uses the same scrollbar.
    virtual void AppendScrollbar(float total, int row, float offset);
    // Moves rows that have left the window to its other end. Returns true if it moved any. After a jump to another part
    // of the list, call it until it returns false.
    virtual bool WrapContent();
    int MaxRow() const { return maxRow; }
    float ScrollSize() const { return scrollSize; }
    float ScrollTotal() const { return scrollTotal; }
    const std::vector<Ref<SceneObject>>& Items() const { return mChildren; }

private:
    virtual void OnMove(UIPanel* panel);
    virtual void RepositionChildren();
    virtual void UpdateItem(float pos, int index, int indexReal);

    bool CacheScrollView();
    float Cell() const { return mHorizontal ? cellWidth : cellHeight; }
    OnInitializeRow _callback;
    int initRow = 0, minRow = 0, maxRow = 0;
    float scrollSize = 0, scrollTotal = 0;
    bool mHorizontal = false, listening = false;
    std::vector<Ref<SceneObject>> mChildren;
};
