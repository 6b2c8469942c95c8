#include "engine/widgets/UIGrid.h"

#include <cmath>

#include "engine/widgets/UITable.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {
namespace {

std::vector<SceneObject*> Taking(const SceneObject& object, bool hideInactive, bool sortByName) {
    std::vector<SceneObject*> items = object.Children();
    std::erase_if(items, [=](SceneObject* item) { return hideInactive && !item->IsActive(); });
    if (sortByName) std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) { return a->name < b->name; });
    return items;
}

void PlaceAt(SceneObject& item, glm::vec2 place) {
    item.transform.SetLocalPosition({place, item.transform.LocalPosition().z});
}

}  // namespace

std::vector<SceneObject*> UIGrid::Items() const {
    std::vector<SceneObject*> items = Taking(Object(), hideInactive, sortByName);
    if (before) std::stable_sort(items.begin(), items.end(), before);
    return items;
}

void UIGrid::Reposition() {
    due_ = false;
    std::vector<SceneObject*> items = Items();
    if (items.empty()) return;
    if (arrangement == Arrangement::CellSnap) {
        for (SceneObject* item : items) {
            glm::vec2 place(item->transform.LocalPosition());
            if (cellWidth > 0) place.x = std::nearbyint(place.x / cellWidth) * cellWidth;
            if (cellHeight > 0) place.y = std::nearbyint(place.y / cellHeight) * cellHeight;
            PlaceAt(*item, place);
        }
        return;
    }
    int count = int(items.size()), line = maxPerLine > 0 ? maxPerLine : count;
    bool rows = arrangement == Arrangement::Horizontal;
    int along = std::min(line, count) - 1, across = (count - 1) / line;  // the highest index used on each axis
    glm::vec2 whole = rows ? glm::vec2(cellWidth * float(along), cellHeight * float(across))
                           : glm::vec2(cellWidth * float(across), cellHeight * float(along));
    glm::vec2 point = PivotPoint(pivot);
    glm::vec2 shift(-whole.x * point.x, whole.y * (1 - point.y));
    for (int i = 0; i < count; ++i) {
        int column = rows ? i % line : i / line, row = rows ? i / line : i % line;
        PlaceAt(*items[std::size_t(i)], glm::vec2(cellWidth * float(column), -cellHeight * float(row)) + shift);
    }
}

void UIGrid::LateUpdate() {
    if (due_) Reposition();
}

std::vector<SceneObject*> UITable::Items() const { return Taking(Object(), hideInactive, sortByName); }

void UITable::Reposition() {
    due_ = false;
    std::vector<SceneObject*> items = Items();
    std::size_t line = columns > 0 ? std::size_t(columns) : std::max<std::size_t>(items.size(), 1);
    std::vector<UIRect> bounds;
    std::vector<float> widths(line), heights((items.size() + line - 1) / line);
    for (std::size_t i = 0; i < items.size(); ++i) {
        bounds.push_back(UIWidget::BoundsOf(*items[i], *items[i]));
        widths[i % line] = std::max(widths[i % line], bounds[i].Width());
        heights[i / line] = std::max(heights[i / line], bounds[i].Height());
    }
    size_ = padding * 2.0f * glm::vec2(float(std::min(line, items.size())), float(heights.size()));
    for (float width : widths) size_.x += width;
    for (float height : heights) size_.y += height;
    glm::vec2 point = PivotPoint(pivot), at(-size_.x * point.x, size_.y * (1 - point.y));
    float left = at.x;
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (i && i % line == 0) at = {left, at.y - heights[i / line - 1] - padding.y * 2};
        // The upper left corner of what the item shows goes to the cell's corner, inside the padding.
        PlaceAt(*items[i], at + glm::vec2(padding.x - bounds[i].left, -padding.y - bounds[i].top));
        at.x += widths[i % line] + padding.x * 2;
    }
}

void UITable::LateUpdate() {
    if (due_) Reposition();
}

}  // namespace engine
