/*
 * Makes a row ignore presses for a moment after its content or its place in the list has changed
 * by itself. Each such change ends in Rest, which sets the time until which HearsPresses answers
 * false.
 */
#include "engine/widgets/UISteady.h"

#include "engine/scene/Time.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITouch.h"

namespace engine {

void UISteady::Shows(SceneObject& object, const std::string& what) {
    auto& steady = *object.GetOrAdd<UISteady>();
    const std::string before = std::exchange(steady.shown_, what);
    // The first text only fills the row and isn't a change.
    if (!before.empty() && before != what) steady.Slid();
}

void UISteady::Comes(SceneObject& object) {
    constexpr double Glance = 0.45;  // seconds for which presses are ignored
    object.GetOrAdd<UISteady>()->Rest(Glance);
}

void UISteady::Slid() {
    // Seconds for which presses are ignored, so that the player can notice the change.
    constexpr double Seen = 1;
    Rest(Seen);
}

void UISteady::Rest(double seconds) {
    // A change made by a handler that UITouch::Send runs starts no pause.
    if (!UITouch::Sender()) hearsFrom_ = Time::Unscaled() + seconds;
}

bool UISteady::HearsPresses() const { return Time::Unscaled() > hearsFrom_; }

void UISteady::LateUpdate() {
    constexpr float Hardly = 8;
    auto* list = Object().GetInParents<UIScrollView>();
    if (!list) return;
    const glm::vec2 inList(list->transform().ToLocal(transform().Position()));
    const glm::vec2 place = inList + list->Panel().Place() - list->MovedByPlayer();
    // place_ stays at the old position after a small move, so slow drift adds up: three steps of 3
    // units make 9 and count.
    if (place_ && glm::length(place - *place_) < Hardly) return;
    if (place_) Slid();
    place_ = place;
}

void UISteady::Disabled() {
    shown_.clear();
    place_.reset();
    hearsFrom_ = -1;
}

}  // namespace engine
