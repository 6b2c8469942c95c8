#include "ui/UIGridWrap.h"

#include <cmath>

#include "engine/base/Sort.h"

namespace wrap {

inline std::vector<Ref<SceneObject>> Gather(SceneObject& object, bool hideInactive) {
    std::vector<Ref<SceneObject>> items;
    for (SceneObject* child : object.Children())
        if (!hideInactive || child->IsActive()) items.push_back(child);
    StableSort(items, [](auto& a, auto& b) { return a->name < b->name; });
    return items;
}

// The centre of the scroll view's window, relative to the list.
inline glm::vec2 WindowCenter(UIScrollView& view, SceneObject& list) {
    glm::vec2 center = view.Panel().ClipRect().Center();
    return glm::vec2(list.transform.ToLocal(view.transform().ToWorld({center, 0})));
}

inline void PlaceAlong(SceneObject& item, bool horizontal, float at) {
    glm::vec3 place = item.transform.LocalPosition();
    (horizontal ? place.x : place.y) = at;
    item.transform.SetLocalPosition(place);
}

}  // namespace wrap

LAYOUT_CLASS(UIGridWrap);

bool UIGridWrap::CacheScrollView() {
    if (!scrollView) scrollView = Object().GetInParents<UIScrollView>();
    if (!scrollView || scrollView->movement == ScrollMovement::Free) return false;
    mHorizontal = scrollView->movement == ScrollMovement::Horizontal;
    return true;
}

void UIGridWrap::Init(int rows, float visibleLength, OnInitializeRow callback) {
    if (!CacheScrollView()) return;
    initRow = rows;
    scrollSize = visibleLength;
    _callback = std::move(callback);
    Reposition(maxPerLine * rows, 0);
    WrapContent();
    if (!std::exchange(listening, true)) scrollView->Panel().OnClipMove.Add(this, &UIGridWrap::OnMove);
}

void UIGridWrap::Reposition(int total, int ignoreCount) {
    if (!CacheScrollView()) return;
    maxPerLine = std::max(maxPerLine, 1);
    mChildren = wrap::Gather(Object(), hideInactive);
    mChildren.erase(mChildren.begin(),
                    mChildren.begin() + std::min<std::ptrdiff_t>(ignoreCount, std::ssize(mChildren)));
    initRow = int(mChildren.size()) / maxPerLine;
    mChildren.resize(std::size_t(initRow * maxPerLine));
    maxRow = std::max((total + maxPerLine - 1) / maxPerLine - 1, minRow);
    float whole = Cell() * float(maxRow + 1);
    scrollTotal = whole - scrollSize;
    if (scrollbar) scrollbar->SetSize(scrollSize / whole);
    RepositionChildren();
}

void UIGridWrap::RepositionChildren() {
    int highest[2] = {0, 0};
    for (int i = 0; i < int(mChildren.size()); ++i) {
        Transform& item = mChildren[std::size_t(i)]->transform;
        glm::vec3 place = item.LocalPosition();
        int along = i % maxPerLine, across = i / maxPerLine;
        if (arrangement == Arrangement::CellSnap) {
            if (cellWidth > 0) place.x = std::nearbyint(place.x / cellWidth) * cellWidth;
            if (cellHeight > 0) place.y = std::nearbyint(place.y / cellHeight) * cellHeight;
        } else {
            if (arrangement == Arrangement::Vertical) std::swap(along, across);
            place = {cellWidth * float(along), -cellHeight * float(across), place.z};
        }
        highest[0] = std::max(highest[0], along), highest[1] = std::max(highest[1], across);
        item.SetLocalPosition(place);
    }
    if (pivot == Pivot::TopLeft) return;
    glm::vec2 point = PivotPoint(pivot), whole(cellWidth * float(highest[0]), cellHeight * float(highest[1]));
    glm::vec3 shift(whole.x * point.x, -whole.y * (1 - point.y), 0);
    for (auto& child : mChildren) child->transform.SetLocalPosition(child->transform.LocalPosition() - shift);
}

bool UIGridWrap::WrapContent() {
    if (!CacheScrollView()) return false;
    if (maxRow < 1) {
        scrollView->restrictWithinPanel = true;
        return false;
    }
    float half = Cell() * float(initRow) / 2;
    glm::vec2 middle = wrap::WindowCenter(*scrollView, Object());
    float center = mHorizontal ? middle.x : middle.y;
    bool allWithin = true, moved = false;
    for (int i = 0; i < int(mChildren.size()); i += maxPerLine) {
        if (!mChildren[std::size_t(i)]) continue;
        glm::vec3 place = mChildren[std::size_t(i)]->transform.LocalPosition();
        float at = mHorizontal ? place.x : place.y;
        if (std::abs(at - center) <= half) continue;
        float next = at + (at < center ? 2 : -2) * half;
        int row = int(std::nearbyint((mHorizontal ? next : -next) / Cell()));
        if (minRow != maxRow && (row < minRow || row > maxRow)) {
            allWithin = false;
            continue;
        }
        UpdateItem(next, i, row);
        moved = true;
    }
    scrollView->restrictWithinPanel = !allWithin || maxRow < initRow;
    scrollView->InvalidateBounds();
    return moved;
}

void UIGridWrap::UpdateItem(float pos, int index, int indexReal) {
    for (int i = index; i < std::min(index + maxPerLine, int(mChildren.size())); ++i)
        wrap::PlaceAlong(*mChildren[std::size_t(i)], mHorizontal, pos);
    _callback(index, indexReal);
}

void UIGridWrap::OnMove(UIPanel* panel) {
    for (int left = maxRow + 2; left > 0 && WrapContent(); --left) {
    }
    if (scrollbar && scrollTotal > 0)
        scrollbar->SetValue((mHorizontal ? panel->ClipOffset().x : -panel->ClipOffset().y) / scrollTotal);
}

void UIGridWrap::AppendScrollbar(float total, int row, float offset) {
    scrollTotal += total + offset;
    if (scrollbar) scrollbar->SetSize(scrollSize / (cellHeight * float(maxRow + row + 2)));
}
