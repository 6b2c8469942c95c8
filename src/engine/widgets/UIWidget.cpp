#include "engine/widgets/UIWidget.h"

#include "engine/widgets/UIPanel.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {

glm::vec2 PivotPoint(Pivot pivot) { return {float(int(pivot) % 3) / 2, 1 - float(int(pivot) / 3) / 2}; }

UIRect UIRect::Cut(const UIRect& other) const {
    return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
            std::min(top, other.top)};
}

UIRect UIRect::Join(const UIRect& other) const {
    if (other.IsEmpty()) return *this;
    if (IsEmpty()) return other;
    return {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
            std::max(top, other.top)};
}

namespace {

struct Entry {
    std::uint32_t generation = 0;
    UIWidget* widget = nullptr;
};
std::vector<Entry> widgetBySlot;

}  // namespace

UIWidget* WidgetOn(const SceneObject& object) {
    if (object.Slot() >= widgetBySlot.size()) return nullptr;
    const Entry& entry = widgetBySlot[object.Slot()];
    return entry.widget && entry.generation == object.Generation() && entry.widget->IsAlive() ? entry.widget : nullptr;
}

UIWidget::UIWidget() {
    std::uint32_t slot = Object().Slot();
    if (slot >= widgetBySlot.size()) widgetBySlot.resize(slot + 256);
    widgetBySlot[slot] = {Object().Generation(), this};
}

UIWidget::~UIWidget() {
    Entry& entry = widgetBySlot[Object().Slot()];
    if (entry.widget == this) entry = {};
}

void UIWidget::SetSize(glm::vec2 size) { size_ = glm::max(size, glm::vec2(0)); }

UIRect UIWidget::LocalRect() const {
    glm::vec2 corner = -PivotPoint(pivot_) * size_;
    return {corner.x, corner.y, corner.x + size_.x, corner.y + size_.y};
}

UIRect BoxIn(const UIRect& rect, const glm::mat4& matrix) {
    glm::vec2 center(matrix * glm::vec4(rect.Center(), 0, 1));
    glm::vec2 half =
        glm::abs(glm::vec2(matrix[0])) * (rect.Width() / 2) + glm::abs(glm::vec2(matrix[1])) * (rect.Height() / 2);
    return {center.x - half.x, center.y - half.y, center.x + half.x, center.y + half.y};
}

UIRect UIWidget::RectIn(SceneObject& other) const {
    return BoxIn(LocalRect(), glm::inverse(other.transform.World()) * transform().World());
}

namespace {

void AddBounds(SceneObject& object, const glm::mat4& toSpace, bool withInactive, UIRect& bounds) {
    if (!withInactive && !object.IsActive()) return;
    if (UIWidget* widget = WidgetOn(object); widget && widget->CountsAsContent())
        bounds = bounds.Join(BoxIn(widget->LocalRect(), toSpace * object.transform.World()));
    for (std::size_t i = 0; i < object.ChildCount(); ++i) AddBounds(*object.Child(i), toSpace, withInactive, bounds);
}

}  // namespace

UIRect UIWidget::BoundsOf(SceneObject& object, SceneObject& space, bool withInactive) {
    UIRect bounds;
    AddBounds(object, glm::inverse(space.transform.World()), withInactive, bounds);
    return bounds;
}

void UIWidget::SetPlace(glm::vec2 place) { transform().SetLocalPosition({place, transform().LocalPosition().z}); }

int UIPanel::FinalDepth() const {
    for (const SceneObject* at = &Object(); at; at = at->Parent())
        if (auto* panel = dynamic_cast<UIPanel*>(WidgetOn(*at)); panel && panel->depth_) return *panel->depth_;
    return 0;
}

UIRect UIPanel::ClipRect() const {
    UIRect rect = LocalRect();
    return {rect.left + clipOffset_.x, rect.bottom + clipOffset_.y, rect.right + clipOffset_.x,
            rect.top + clipOffset_.y};
}

void UIPanel::SetClipOffset(glm::vec2 offset) {
    if (offset == clipOffset_) return;
    clipOffset_ = offset;
    OnClipMove(this);
}

}  // namespace engine
