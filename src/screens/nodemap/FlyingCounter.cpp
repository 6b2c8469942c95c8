#include "screens/nodemap/FlyingCounter.h"

Routine FlyingCounter::Fly(glm::vec3 from, glm::vec3 to) {
    SceneObject* flying = &widgetTween->Object();
    glm::vec3 start = transform().ToLocal(from);
    flying->SetActive(true);
    flying->transform.SetLocalPosition(start);
    TweenAlpha::Begin(flying, 0, 1);
    TweenScale::Begin(flying, 0, 0.6f);
    TweenScale::Begin(flying, 0.1f, 1.0f);
    TweenPosition::Begin(flying, 0.2f, start + glm::vec3(0, 96, 0));
    co_await RealSeconds(0.4f);
    TweenPosition::Begin(flying, 0.25f, to, true)->With(Ease::In);
    TweenScale::Begin(flying, 0.25f, 0.2f);
    TweenAlpha::Begin(flying, 0.25f, 0);
    co_await RealSeconds(0.25f);
    flying->SetActive(false);
}
