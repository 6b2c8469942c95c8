#include "ui/animators/ThumbFollow.h"

#include <cmath>
#include <glm/trigonometric.hpp>

#include "engine/widgets/UIProgressBar.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/UITween.h"

LAYOUT_CLASS(ThumbFollow);

void ThumbFollow::ChangeValue() {
    SceneObject* sender = UITouch::Sender();
    auto* bar = sender ? sender->Get<UIProgressBar>() : nullptr;
    if (!bar) return;
    float angle = glm::radians(360 - 360 * bar->Value());
    transform().SetLocalPosition({std::sin(angle) * radius, std::cos(angle) * radius, transform().LocalPosition().z});
    if (needOpacityWithProgress)
        if (auto* widget = Get<UIWidget>()) {
            widget->SetAlpha(1);
            TweenAlpha::Begin(&Object(), 0.3f, 0);
        }
    if (needRotationWithProgress) transform().SetLocalAngles({0, 0, 360 * bar->Value() + 90});
}
