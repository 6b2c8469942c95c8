#pragma once
#include "engine/widgets/Widgets.h"

// What recycled lists and grids share. For their sources only.
namespace wrap {

inline std::vector<Ref<SceneObject>> Gather(SceneObject& object, bool hideInactive) {
    std::vector<Ref<SceneObject>> items;
    for (SceneObject* child : object.Children())
        if (!hideInactive || child->IsActive()) items.push_back(child);
    std::stable_sort(items.begin(), items.end(), [](auto& a, auto& b) { return a->name < b->name; });
    return items;
}

// The middle of the view's window, in the list's own space.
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
