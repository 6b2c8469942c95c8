/*
 * Places the children of an object in rows or columns, or snaps each to the nearest cell where it
 * stands. Items() picks and sorts the children, then Reposition() gives them their places.
 * RepositionLater() only sets a flag, so many requests before the next LateUpdate() cost one pass.
 */
#include "engine/widgets/UIGrid.h"

#include "engine/widgets/WidgetTable.h"

#include <algorithm>
#include <cmath>

namespace engine {

std::vector<SceneObject*> UIGrid::Taking(const SceneObject& object, bool hideInactive, bool sortByName) {
    std::vector<SceneObject*> items = object.Children();
    std::erase_if(items, [=](SceneObject* item) { return hideInactive && !item->IsActive(); });
    if (sortByName) std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) { return a->name < b->name; });
    return items;
}
void UIGrid::PlaceAt(SceneObject& item, glm::vec2 place) {
    item.transform.SetLocalPosition({place, item.transform.LocalPosition().z});
}

std::vector<SceneObject*> UIGrid::Items() const {
    std::vector<SceneObject*> items = Taking(Object(), hideInactive, sortByName);
    // A stable sort after the one by name, so children that `before` treats as equal stay in name
    // order.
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
    // Seven items with `maxPerLine` 3 give `along` 2 and `across` 2. Both count the gaps between
    // cells, not the cells.
    int count = int(items.size()), line = maxPerLine > 0 ? maxPerLine : count;
    bool rows = arrangement == Arrangement::Horizontal;
    int along = std::min(line, count) - 1, across = (count - 1) / line;
    glm::vec2 whole = rows ? glm::vec2(cellWidth * float(along), cellHeight * float(across))
                           : glm::vec2(cellWidth * float(across), cellHeight * float(along));
    glm::vec2 point = PivotPoint(pivot);
    // Lines run downwards from the first cell, so a centred pivot moves everything left and up by
    // half the whole size.
    glm::vec2 shift(-whole.x * point.x, whole.y * (1 - point.y));
    // With a centred pivot, an incomplete last line is centred too.
    float indent = pivot == Pivot::Center ? float(along + 1 - (count - across * line)) / 2 : 0;
    for (int i = 0; i < count; ++i) {
        // Of those seven items the last stands alone in its line, and a centred pivot indents it
        // by (3 - 1) / 2 = 1 cell.
        float inLine = float(i % line) + (i / line == across ? indent : 0), lineIndex = float(i / line);
        glm::vec2 cell = rows ? glm::vec2(inLine, lineIndex) : glm::vec2(lineIndex, inLine);
        PlaceAt(*items[std::size_t(i)], glm::vec2(cellWidth * cell.x, -cellHeight * cell.y) + shift);
    }
}

void UIGrid::LateUpdate() {
    if (due_) Reposition();
}

}  // namespace engine
