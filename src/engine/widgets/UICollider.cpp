/*
 * Finds the one collider that a finger or the mouse pointer hits. Find() and Pointed() share the
 * search in FindAt() and differ only in whether colliders with `onlyPointed` count.
 */
#include "engine/widgets/UICollider.h"

#include "engine/widgets/UIRoot.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {

UIRect UICollider::Area() const {
    if (area_) return *area_;
    UIWidget* widget = WidgetOn(Object());
    return widget ? widget->LocalRect() : UIRect{};
}
glm::vec2 UICollider::Center() { return glm::vec2(transform().ToWorld({Area().Center(), 0})); }
bool UICollider::CanTouch() { return IsRunning() && UICollider::Find(Center()) == this; }

static UICollider* FindAt(glm::vec2 position, bool pointed) {
    auto items = UIRoot::Get().Visible(true);
    // Goes from the end of the list, so the last of several overlapping colliders wins.
    for (std::size_t i = items.size(); i-- > 0;) {
        if (!items[i].clip.Contains(position)) continue;
        auto* collider = items[i].object->Get<UICollider>();
        // Skipped colliders don't end the search, so the touch can reach one further down.
        if (!collider || !collider->IsRunning() || (collider->onlyPointed && !pointed)) continue;
        glm::vec2 local(items[i].object->transform.ToLocal({position, items[i].object->transform.Position().z}));
        if (collider->Area().Contains(local)) return collider;
    }
    return nullptr;
}

UICollider* UICollider::Find(glm::vec2 position) { return FindAt(position, false); }
UICollider* UICollider::Pointed(glm::vec2 position) { return FindAt(position, true); }

}  // namespace engine
