#pragma once
#include <glm/mat4x4.hpp>

namespace engine {

class SceneObject;
class UIWidget;
struct UIRect;

// For the sources of this folder. The widget on an object, found without a search; null when it has none.
UIWidget* WidgetOn(const SceneObject& object);

UIRect BoxIn(const UIRect& rect, const glm::mat4& matrix);  // the box around a rectangle that was moved and turned

}  // namespace engine
