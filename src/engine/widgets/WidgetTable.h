#pragma once
#include <glm/mat4x4.hpp>

namespace engine {

class SceneObject;
class UIWidget;
struct UIRect;

// Returns the widget on an object without searching its components, or null.
UIWidget* WidgetOn(const SceneObject& object);

UIRect BoxIn(const UIRect& rect, const glm::mat4& matrix);  // the rectangle that encloses the transformed `rect`

}  // namespace engine
