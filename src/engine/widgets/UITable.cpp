/*
 * Measures all items first, since a column's width depends on its widest item, and then places
 * them row by row from the upper left. RepositionLater only sets a flag, so several requests in a
 * frame cost one layout in LateUpdate.
 */
#include "engine/widgets/UITable.h"

#include <algorithm>

#include "engine/widgets/WidgetTable.h"

namespace engine {

std::vector<SceneObject*> UITable::Items() const { return UIGrid::Taking(Object(), hideInactive, sortByName); }

void UITable::Reposition() {
    due_ = false;
    std::vector<SceneObject*> items = Items();
    // The minimum of 1 keeps an empty table from dividing by zero below.
    std::size_t line = columns > 0 ? std::size_t(columns) : std::max<std::size_t>(items.size(), 1);
    std::vector<UIRect> bounds;
    // Rounds up: 7 items in 3 columns need (7 + 2) / 3 = 3 rows.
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
        // Subtracts the item's own bounds, because its origin needn't be its upper left corner.
        UIGrid::PlaceAt(*items[i], at + glm::vec2(padding.x - bounds[i].left, -padding.y - bounds[i].top));
        at.x += widths[i % line] + padding.x * 2;
    }
}

void UITable::LateUpdate() {
    if (due_) Reposition();
}

}  // namespace engine
