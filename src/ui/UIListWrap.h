#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/UIScrollBarWrap.h"

// A long list in one line with few children: those that leave the window on one side come back on the other, with the
// next entry. They stand in the order of their names.
class UIListWrap : public engine::UIView {
public:
    using OnWrapItem = Callback<int /*wrapIndex*/, int /*realIndex*/>;

    VALUE(float, cellSize, 100);
    VALUE(bool, hideInactive, false);
    Ref<UIScrollBarWrap> scrollbar;
    Ref<UIScrollView> scrollView;  // none: the nearest above

    virtual void Init(int count, float visibleLength, OnWrapItem callback);
    virtual void Reposition(int total);
    virtual bool WrapContent();  // true when a child moved
    const std::vector<Ref<SceneObject>>& Items() const { return mChildren; }

protected:
    virtual void OnMove(UIPanel* panel);
    virtual void RepositionChildren();
    virtual void UpdateItem(int index, int indexReal);

private:
    bool CacheScrollView();
    OnWrapItem _callback;
    int indexMin = 0, indexMax = 1, indexCurrent = 1;
    float scrollSize = 0, scrollTotal = 0;
    bool mHorizontal = false, listening = false;
    std::vector<Ref<SceneObject>> mChildren;
};
