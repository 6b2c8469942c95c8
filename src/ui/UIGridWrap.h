#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/UIScrollBarWrap.h"

// A long grid with few children: whole rows that leave the window on one side come back on the other, with the next
// data. They stand in the order of their names. With one child a line it is a list, for which there is no other class.
class UIGridWrap : public engine::UIView {
public:
    using OnInitializeRow = Callback<int /*wrapRow: its first child*/, int /*realRow*/>;

    VALUE(engine::Arrangement, arrangement, engine::Arrangement::Horizontal);
    VALUE(engine::Pivot, pivot, engine::Pivot::TopLeft);
    VALUE(int, maxPerLine, 1);
    VALUE(float, cellWidth, 200);
    VALUE(float, cellHeight, 200);
    VALUE(bool, hideInactive, false);
    Ref<UIScrollBarWrap> scrollbar;
    Ref<UIScrollView> scrollView;  // none: the nearest above

    virtual void Init(int rows, float visibleLength, OnInitializeRow callback);
    virtual void Reposition(int total, int ignoreCount);               // leaves out so many children at the front
    virtual void AppendScrollbar(float total, int row, float offset);  // a second grid stands behind this one
    virtual bool WrapContent();  // true when a row moved: after a jump, until it is false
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
