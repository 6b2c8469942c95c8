#include "screens/nodemap/FlyingCounter.h"

Routine FlyingCounter::Fly(glm::vec3 from, glm::vec3 to, Flight times) {
    SceneObject* flying = &widgetTween->Object();
    glm::vec3 start = transform().ToLocal(from);
    flying->SetActive(true);
    flying->transform.SetLocalPosition(start);
    TweenAlpha::Begin(flying, 0, 0);
    TweenAlpha::Begin(flying, times.appear, 1);
    TweenScale::Begin(flying, 0, 0.2f);
    TweenScale::Begin(flying, times.appear, 1);
    TweenPosition::Begin(flying, times.rise, start + glm::vec3(0, 96, 0));
    co_await RealSeconds(times.read);
    TweenPosition::Begin(flying, times.fly, to, true)->With(Ease::In);
    TweenScale::Begin(flying, times.fly, 0.2f);
    TweenAlpha::Begin(flying, times.fly, 0);
    co_await RealSeconds(times.fly);
    flying->SetActive(false);
}
