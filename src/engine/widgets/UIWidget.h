#pragma once
#include <glm/vec2.hpp>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/render/UIRect.h"
#include "engine/scene/Component.h"

namespace engine {

class Canvas;

// Which point of a widget lies at its place.
ENUM(Pivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
glm::vec2 PivotPoint(Pivot pivot);  // 0 to 1 from the lower left corner

// A rectangle on the screen with a colour and an opacity, which also holds for all that is below it. Units: origin at
// the centre of the screen, y up, the screen 1080 high and as wide as the window's shape makes it.
class UIWidget : public Component {
public:
    UIWidget();
    ~UIWidget() override;

    float Width() const { return size_.x; }
    float Height() const { return size_.y; }
    glm::vec2 Size() const { return size_; }
    void SetWidth(float width) { SetSize({width, size_.y}); }
    void SetHeight(float height) { SetSize({size_.x, height}); }
    virtual void SetSize(glm::vec2 size);

    const Color& GetColor() const { return color_; }
    void SetColor(const Color& color) { color_ = color; }  // its opacity is the widget's own alpha
    float Alpha() const { return color_.a; }
    void SetAlpha(float alpha) { color_.a = alpha; }

    Pivot GetPivot() const { return pivot_; }
    void SetPivot(Pivot pivot) { pivot_ = pivot; }  // the place stays, the rectangle moves

    UIRect LocalRect() const;                 // around this object's origin
    UIRect RectIn(SceneObject& other) const;  // the box around the widget, in another object's space
    // The box around every active widget at or below an object, in a second object's space.
    static UIRect BoundsOf(SceneObject& object, SceneObject& space, bool withInactive = false);

    // Short for what screens do all the time.
    glm::vec2 Place() const { return glm::vec2(transform().LocalPosition()); }
    void SetPlace(glm::vec2 place);

    virtual void Draw(Canvas&) {}
    virtual bool CountsAsContent() const { return true; }  // when the bounds of what lies below an object are taken
    virtual bool IsPanel() const { return false; }
    virtual void MarkChanged() {}  // the theme or the language changed

protected:
    glm::vec2 size_{100, 100};
    Color color_;
    Pivot pivot_ = Pivot::Center;
};

// Null-safe shorts for nodes that may be missing in a layout.
inline void SetActive(SceneObject* object, bool active) {
    if (object) object->SetActive(active);
}
template <class T>
void SetActive(const Ref<T>& ref, bool active) {
    if (!ref) return;
    if constexpr (std::is_same_v<T, SceneObject>) ref->SetActive(active);
    else ref->Object().SetActive(active);
}

}  // namespace engine

using engine::Pivot;
using engine::SetActive;
using engine::UIWidget;
