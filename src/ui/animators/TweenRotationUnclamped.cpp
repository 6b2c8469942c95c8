#include "ui/animators/TweenRotationUnclamped.h"

void TweenRotationUnclamped::Apply(float factor) {
    if (!spherical) return transform().SetLocalAngles(from + (to - from) * factor);
    glm::quat first(glm::radians(from)), last(glm::radians(to));
    transform().SetLocalRotation(glm::normalize(glm::slerp(first, last, factor)));
}
