#pragma once
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

namespace engine {

ENUM(Ease, Linear, In, Out, InOut, Back, Bounce)  // `Back` goes a little too far, then returns
ENUM(TweenStyle, Once, Loop, PingPong)

float Eased(Ease ease, float t);

// Animates one property of its object, also while the game is paused. If the object already has a tween of the same
// type, `Begin` uses that one again: it changes the target and drops the old callback.
class UITween : public Component {
public:
    float duration = 1, delay = 0;
    Ease ease = Ease::InOut;
    TweenStyle style = TweenStyle::Once;
    Callback<> onFinished;

    UITween* With(Ease e, float startDelay = 0, TweenStyle s = TweenStyle::Once);
    template <class T, class F>
    UITween* Then(T* owner, F call) {  // calls at once if the tween has already ended
        onFinished = Callback<>(owner, call);
        if (!IsEnabled() && ended_) Finish();
        return this;
    }
    void PlayForward();
    void ResetToBeginning();
    void Restart();
    void Stop() { SetEnabled(false); }
    float Progress() const { return progress_; }

    void Update() override;

protected:
    virtual void Apply(float factor) = 0;  // `factor` is the eased progress, which may leave the range from 0 to 1
    void Run(float seconds);
    void Finish();

private:
    float progress_ = 0, waited_ = 0;
    int direction_ = 1;
    bool ended_ = false;
};

class TweenPosition : public UITween {
public:
    glm::vec3 from{0, 0, 0}, to{0, 0, 0};
    bool world = false;  // true for positions in the scene, not relative to the parent
    static TweenPosition* Begin(SceneObject* object, float seconds, glm::vec3 target, bool inWorld = false);

protected:
    void Apply(float factor) override;
};
class TweenRotation : public UITween {
public:
    glm::vec3 from{0, 0, 0}, to{0, 0, 0};  // degrees
    bool spherical = false;
    static TweenRotation* Begin(SceneObject* object, float seconds, glm::vec3 target);

protected:
    void Apply(float factor) override;
};
class TweenScale : public UITween {
public:
    glm::vec3 from{1, 1, 1}, to{1, 1, 1};
    static TweenScale* Begin(SceneObject* object, float seconds, glm::vec3 target);
    static TweenScale* Begin(SceneObject* object, float seconds, float target) {
        return Begin(object, seconds, glm::vec3(target));
    }

protected:
    void Apply(float factor) override;
};
// With `TweenStyle::Once` the change happens within 0.03 s, in the middle of the duration, so that hardly any picture
// shows the object half transparent.
class TweenAlpha : public UITween {
public:
    float from = 1, to = 1;
    static TweenAlpha* Begin(SceneObject* object, float seconds, float target);

protected:
    void Apply(float factor) override;
};
class TweenColor : public UITween {
public:
    Color from, to;
    static TweenColor* Begin(SceneObject* object, float seconds, const Color& target);

protected:
    void Apply(float factor) override;
};
class TweenSize : public UITween {
public:
    glm::vec2 from{100, 100}, to{100, 100};
    static TweenSize* Begin(SceneObject* object, float seconds, glm::vec2 target);

protected:
    void Apply(float factor) override;
};

}  // namespace engine

using engine::Ease;
using engine::TweenAlpha;
using engine::TweenColor;
using engine::TweenPosition;
using engine::TweenRotation;
using engine::TweenScale;
using engine::TweenSize;
using engine::TweenStyle;
using engine::UITween;
