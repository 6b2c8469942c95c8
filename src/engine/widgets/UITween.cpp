/*
 * Moves a property from its current value to a target over time. Begin takes the current value as
 * the start and calls Run, which resets delay, easing, style and callback, so With and Then must
 * come after Begin. Update advances the progress, eases it and hands it to Apply, which each
 * subclass defines for its own property. A tween that has ended is disabled, and ended_ tells this
 * apart from one that was stopped.
 */
#include "engine/widgets/UITween.h"

#include "engine/scene/Time.h"
#include "engine/widgets/UIWidget.h"

namespace engine {
namespace {

float BounceOut(float t) {
    // Four parabolas that reach 1 at t = 1/d, 2/d, 2.5/d and 1. n equals d * d, so the first one
    // gives 1 at 1/d, and the added numbers are the lowest points of the bounces.
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

}  // namespace

float Eased(Ease ease, float t) {
    switch (ease) {
        case Ease::In:
            return t * t;
        case Ease::Out:
            return 1 - (1 - t) * (1 - t);
        case Ease::InOut:
            return t * t * (3 - 2 * t);
        case Ease::Back:
            // Starts at 0 and ends at 1, but passes 1 on the way: t = 0.5 gives 1 - 0.3375 + 0.425
            // = 1.0875.
            return 1 + 2.7f * (t - 1) * (t - 1) * (t - 1) + 1.7f * (t - 1) * (t - 1);
        case Ease::Bounce:
            return BounceOut(t);
        default:
            return t;
    }
}

void UITween::Run(float seconds) {
    duration = std::max(seconds, 0.0f);
    delay = 0, ease = Ease::InOut, style = TweenStyle::Once;
    onFinished = nullptr;
    Restart();
    if (duration > 0) return;
    // Without a duration the target is set at once, and ended_ lets Then call its callback
    // immediately.
    progress_ = 1;
    Apply(1);
    ended_ = true;
    SetEnabled(false);
}

UITween* UITween::With(Ease e, float startDelay, TweenStyle s) {
    ease = e, delay = startDelay, style = s;
    return this;
}

void UITween::Restart() {
    progress_ = waited_ = 0;
    direction_ = 1;
    ended_ = false;
    SetEnabled(true);
}

void UITween::PlayForward() {
    // Progress is kept, so the tween goes on from where it stood.
    direction_ = 1, waited_ = 0, ended_ = false;
    SetEnabled(true);
}

void UITween::ResetToBeginning() {
    // A tween that runs backwards begins at 1.
    progress_ = direction_ > 0 ? 0 : 1;
    waited_ = 0;
    ended_ = false;
    Apply(Eased(ease, progress_));
    SetEnabled(false);
}

void UITween::Finish() {
    // Taken out before the call, so that it runs once and may set a new callback itself.
    Callback<> call = std::exchange(onFinished, nullptr);
    call();
}

void UITween::Update() {
    float delta = Time::UnscaledDelta();
    if (waited_ < delay) {
        waited_ += delta;
        return;
    }
    progress_ += duration > 0 ? float(direction_) * delta / duration : float(direction_);
    bool over = progress_ >= 1 - 1e-4f || progress_ <= 0;
    // A loop keeps what goes beyond the end: 1.05 becomes 0.05. The small term makes 0.99995 count
    // as a finished round.
    if (style == TweenStyle::Loop && over) progress_ -= std::floor(progress_ + 1e-4f);
    else if (style == TweenStyle::PingPong && over) direction_ = progress_ > 0.5f ? -1 : 1;
    if (style != TweenStyle::Loop && over) progress_ = progress_ > 0.5f ? 1.0f : 0.0f;
    Apply(Eased(ease, progress_));
    if (style != TweenStyle::Once || !over) return;
    // The state is settled first, because the callback may begin this tween again, and disabling
    // it afterwards would stop the new run.
    ended_ = true;
    SetEnabled(false);
    Finish();
}

TweenPosition* TweenPosition::Begin(SceneObject* object, float seconds, glm::vec3 target, bool inWorld) {
    auto* tween = object->GetOrAdd<TweenPosition>();
    tween->world = inWorld;
    tween->from = inWorld ? object->transform.Position() : object->transform.LocalPosition();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenPosition::Apply(float factor) {
    glm::vec3 place = from + (to - from) * factor;
    if (world) transform().SetPosition(place);
    else transform().SetLocalPosition(place);
}

TweenRotation* TweenRotation::Begin(SceneObject* object, float seconds, glm::vec3 target) {
    auto* tween = object->GetOrAdd<TweenRotation>();
    tween->from = object->transform.LocalAngles();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenRotation::Apply(float factor) {
    // Mixes each angle on its own, so 0 to 360 is a full turn, whereas slerp takes the shortest
    // way and wouldn't turn at all.
    if (!spherical) return transform().SetLocalAngles(from + (to - from) * factor);
    transform().SetLocalRotation(
        glm::slerp(glm::quat(glm::radians(from)), glm::quat(glm::radians(to)), std::clamp(factor, 0.0f, 1.0f)));
}

TweenScale* TweenScale::Begin(SceneObject* object, float seconds, glm::vec3 target) {
    auto* tween = object->GetOrAdd<TweenScale>();
    tween->from = object->transform.LocalScale();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenScale::Apply(float factor) { transform().SetLocalScale(from + (to - from) * factor); }

TweenAlpha* TweenAlpha::Begin(SceneObject* object, float seconds, float target) {
    auto* tween = object->GetOrAdd<TweenAlpha>();
    if (auto* widget = object->Get<UIWidget>()) tween->from = widget->Alpha();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenAlpha::Apply(float factor) {
    constexpr float Turn = 0.03f;  // seconds; a fade that runs once takes only this long, in the middle of its duration
    // With a duration of 0.3 the factor is stretched 10 times: up to 0.45 it gives 0, and from
    // 0.55 on 1.
    if (style == TweenStyle::Once) factor = 0.5f + (factor - 0.5f) * std::max(duration / Turn, 1.0f);
    factor = std::clamp(factor, 0.0f, 1.0f);
    if (auto* widget = Get<UIWidget>()) widget->SetAlpha(from + (to - from) * factor);
}

TweenColor* TweenColor::Begin(SceneObject* object, float seconds, const Color& target) {
    auto* tween = object->GetOrAdd<TweenColor>();
    if (auto* widget = object->Get<UIWidget>()) tween->from = widget->GetColor();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenColor::Apply(float factor) {
    if (auto* widget = Get<UIWidget>()) widget->SetColor(Lerp(from, to, factor));
}

TweenSize* TweenSize::Begin(SceneObject* object, float seconds, glm::vec2 target) {
    auto* tween = object->GetOrAdd<TweenSize>();
    if (auto* widget = object->Get<UIWidget>()) tween->from = widget->Size();
    tween->to = target;
    tween->Run(seconds);
    return tween;
}
void TweenSize::Apply(float factor) {
    // The factor isn't limited here: from 100 to 200, a factor of 1.0875 gives 208.75.
    if (auto* widget = Get<UIWidget>()) widget->SetSize(from + (to - from) * factor);
}

}  // namespace engine
