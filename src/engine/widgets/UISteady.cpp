#include "engine/widgets/UISteady.h"

#include "engine/scene/Time.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITouch.h"

namespace engine {

void UISteady::Shows(SceneObject& object, const std::string& what) {
    auto& steady = *object.GetOrAdd<UISteady>();
    const std::string before = std::exchange(steady.shown_, what);
    if (!before.empty() && before != what) steady.Slid();
}

void UISteady::Slid() {
    if (!UITouch::Sender()) slidAt_ = Time::Unscaled();
}

bool UISteady::HearsPresses() const {
    constexpr double Seen = 1;  // seconds: who is about to press needs most of it to notice, and to stop
    return Time::Unscaled() - slidAt_ > Seen;
}

void UISteady::LateUpdate() {
    constexpr float Hardly = 8;
    auto* list = Object().GetInParents<UIScrollView>();
    if (!list) return;
    const glm::vec2 inList(list->transform().ToLocal(transform().Position()));
    const glm::vec2 place = inList + list->Panel().Place() - list->MovedByPlayer();
    if (place_ && glm::length(place - *place_) < Hardly) return;
    if (place_) Slid();
    place_ = place;
}

void UISteady::Disabled() {
    shown_.clear();
    place_.reset();
    slidAt_ = -1000;
}

}  // namespace engine
