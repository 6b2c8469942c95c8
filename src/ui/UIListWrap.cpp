#include "ui/UIListWrap.h"

#include <cmath>

#include "ui/WrapParts.h"

LAYOUT_CLASS(UIListWrap);

bool UIListWrap::CacheScrollView() {
    if (!scrollView) scrollView = Object().GetInParents<UIScrollView>();
    if (!scrollView || scrollView->movement == ScrollMovement::Free) return false;
    mHorizontal = scrollView->movement == ScrollMovement::Horizontal;
    return true;
}

void UIListWrap::Init(int count, float visibleLength, OnWrapItem callback) {
    if (!CacheScrollView()) return;
    indexMax = count;
    scrollSize = visibleLength;
    _callback = std::move(callback);
    Reposition(count);
    WrapContent();
    if (!std::exchange(listening, true)) scrollView->Panel().OnClipMove.Add(this, &UIListWrap::OnMove);
}

void UIListWrap::Reposition(int total) {
    if (!CacheScrollView()) return;
    mChildren = wrap::Gather(Object(), hideInactive);
    indexMax = std::max(total - 1, indexMin);
    indexCurrent = 0;
    scrollTotal = cellSize * float(total) - scrollSize;
    if (scrollbar) scrollbar->SetSize(scrollTotal > 0 ? scrollSize / scrollTotal : 1);
    RepositionChildren();
}

void UIListWrap::RepositionChildren() {
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        float at = float(i) * cellSize;
        mChildren[i]->transform.SetLocalPosition(mHorizontal ? glm::vec3(at, 0, 0) : glm::vec3(0, at, 0));
    }
}

bool UIListWrap::WrapContent() {
    if (!CacheScrollView()) return false;
    float half = cellSize * float(mChildren.size()) / 2;
    glm::vec2 middle = wrap::WindowCenter(*scrollView, Object());
    float center = mHorizontal ? middle.x : middle.y;
    bool allWithin = true, moved = false;
    for (std::size_t i = 0; i < mChildren.size(); ++i) {
        if (!mChildren[i]) continue;
        glm::vec3 place = mChildren[i]->transform.LocalPosition();
        float at = mHorizontal ? place.x : place.y;
        if (std::abs(at - center) <= half) continue;
        int step = at < center ? 1 : -1;
        float next = at + float(step) * 2 * half;
        int entry = int(std::nearbyint(next / cellSize));
        bool beyond = indexMin != indexMax && (entry < indexMin || entry > indexMax);
        if (beyond || (step > 0 ? indexCurrent >= indexMax : indexCurrent < 1)) {
            allWithin = false;
            continue;
        }
        wrap::PlaceAlong(*mChildren[i], mHorizontal, next);
        UpdateItem(int(i), entry);
        indexCurrent += step;
        moved = true;
    }
    scrollView->restrictWithinPanel = !allWithin;
    scrollView->InvalidateBounds();
    return moved;
}

void UIListWrap::OnMove(UIPanel* panel) {
    for (int left = indexMax + 2; left > 0 && WrapContent(); --left) {
    }
    if (scrollbar && scrollTotal > 0)
        scrollbar->SetValue((mHorizontal ? panel->ClipOffset().x : -panel->ClipOffset().y) / scrollTotal);
}

void UIListWrap::UpdateItem(int index, int indexReal) { _callback(index, indexReal); }
