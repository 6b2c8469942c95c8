#pragma once
#include <glm/vec2.hpp>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/render/UIRect.h"
#include "engine/scene/Component.h"

namespace engine {

class Canvas;

ENUM(Pivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
glm::vec2 PivotPoint(Pivot pivot);  // as a share of the widget's size, from its lower left corner

// A rectangle on the screen. The origin is the centre of the screen, y points up, and the screen's height is 1080.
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
    void SetColor(const Color& color) { color_ = color; }  // the colour's opacity is the widget's opacity
    float Alpha() const { return color_.a; }
    void SetAlpha(float alpha) { color_.a = alpha; }

    Pivot GetPivot() const { return pivot_; }
    void SetPivot(Pivot pivot) { pivot_ = pivot; }  // keeps the position and moves the rectangle

    UIRect LocalRect() const;                 // relative to this object's position
    UIRect RectIn(SceneObject& other) const;  // the rectangle that encloses the widget, relative to another object
    // The rectangle that encloses the widgets on an object and below it, relative to `space`.
    static UIRect BoundsOf(SceneObject& object, SceneObject& space, bool withInactive = false);

    glm::vec2 Place() const { return glm::vec2(transform().LocalPosition()); }
    void SetPlace(glm::vec2 place);

    virtual void Draw(Canvas&) {}
    virtual bool CountsAsContent() const { return true; }  // false if `BoundsOf` should ignore this widget
    virtual bool IsPanel() const { return false; }
    virtual void MarkChanged() {}  // called when the language or the size of texts has changed

protected:
    glm::vec2 size_{100, 100};
    Color color_;
    Pivot pivot_ = Pivot::Center;
};

// These accept null, because layouts may leave out a node.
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
